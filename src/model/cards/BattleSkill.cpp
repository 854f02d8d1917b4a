/*
 * Ties a slot of a card to the entity that is its skill. Slots of the player's own cards hold only
 * an id and look the entity up in EntityState at each call, while those for display make one and
 * keep it. Level and IsEmptySlot go through Entity() and so work for both.
 */
#include "model/cards/BattleSkill.h"

#include "definitions/EntityDefinitions.h"
#include "engine/language/Collation.h"
#include "enums/EntityCategories.h"
#include "model/entities/EntityState.h"
#include "model/map/BookmarkDataType.h"

BattleSkill::BattleSkill(std::string skillId, int activeSlot, int unlockLevel)
    : ActiveSlot(activeSlot),
      IsValid(true),
      UnlockLevel(unlockLevel),
      entityId_(std::move(skillId)) {}

BattleSkill::BattleSkill(Entities skill, int level, int activeSlot, int unlockLevel, bool isFake)
    : ActiveSlot(activeSlot),
      IsFake(isFake),
      UnlockLevel(unlockLevel),
      entity_(New<::Entity>(skill, level)) {
  // Set here because entityId_ is declared before entity_, which would still be empty in the
  // initialiser list.
  entityId_ = entity_->ID;
}

BattleSkill::BattleSkill(const BookmarkDataTypeSkill& bookmark)
    : BattleSkill(bookmark.SkillType, 1, 0, 0, true) {}

BattleSkill::~BattleSkill() = default;

Ref<Entity> BattleSkill::Entity() const {
  if (entity_ || !EntityState::Instance) return entity_;
  return EntityState::Instance->EntitiesById[entityId_];
}

int BattleSkill::Level() const {
  const Ref<::Entity> entity = Entity();
  return entity ? entity->Level : 0;
}

bool BattleSkill::CanSynthesisAcquire(const BattleSkill& other) const {
  // Only the other card's own skill, in slot 0, can be passed on.
  if (!IsValid || !other.IsValid || other.ActiveSlot != 0) return false;
  const Ref<::Entity> mine = Entity(), its = other.Entity();
  if (!mine || !its || mine->Type == its->Type) return false;
  return mine->Definition()->skillType == its->Definition()->skillType;
}

bool BattleSkill::IsEmptySlot() const {
  const Ref<::Entity> entity = Entity();
  return entity && entity->Category() == EntityCategories::MonsterSkillSlot;
}

int BattleSkill::CompareTo(const BattleSkill* other) const {
  // Anything sorts behind null.
  return other ? Collate(entityId_, other->entityId_) : 1;
}
