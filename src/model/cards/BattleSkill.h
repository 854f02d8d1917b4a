#pragma once

#include <string>

#include "engine/values/Ref.h"
#include "net/NetworkItem.h"

class BookmarkDataTypeSkill;
class Entity;
enum class Entities : std::int32_t;

/// One skill slot of a card. The skill itself is an entity, whose level is that of the skill.
class BattleSkill : public NetworkItem {
 public:
  /// Of a card that the player owns: the entity is one of his.
  BattleSkill(std::string skillId, int activeSlot, int unlockLevel);
  /// Has an entity of its own, for cards that are only shown.
  BattleSkill(Entities skill, int level, int activeSlot, int unlockLevel, bool isFake);
  explicit BattleSkill(const BookmarkDataTypeSkill& bookmark);
  ~BattleSkill();

  int ActiveSlot = 0;    // of the card; 0 is the monster's own skill
  bool IsValid = false;  // belongs to a card that the player owns
  bool IsFake = false;
  bool IsSynthesisReady = false;     // takes part in the synthesis that is being prepared
  bool IsSynthesisToUpdate = false;  // is what that synthesis will change
  int UnlockLevel = 0;               // of the native skill, which opens the slot

  /// None where the player has no such entity.
  Ref<::Entity> Entity() const;
  const std::string& EntityId() const { return entityId_; }
  bool IsSameThing(const BattleSkill& other) const {
    return entityId_ == other.entityId_ && ActiveSlot == other.ActiveSlot;
  }
  /// 0 without an entity.
  int Level() const;
  /// The skill of a sacrificed card can be copied into this slot.
  bool CanSynthesisAcquire(const BattleSkill& other) const;
  /// It waits for a skill to be acquired.
  bool IsEmptySlot() const;
  /// By the entities' ids.
  int CompareTo(const BattleSkill* other) const;

 private:
  std::string entityId_;
  Ref<::Entity> entity_;  // of its own
};
