#pragma once

#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Ref.h"

class BattleSkill;
class Card;
class Monster;
struct MonsterVariantTypeDefinition;
enum class Entities : std::int32_t;
enum class Rarities : std::int32_t;

/// The rules of synthesis: one monster card is improved, another one is sacrificed for it. The
/// server decides; these tell what it may be asked for, what that costs and how likely it succeeds.
///
/// Enhancing raises a skill by a level, and takes a card of the same kind. Acquiring copies the
/// sacrifice's own skill into another slot. A sacrifice that is a variant may promote the card to a
/// better variant, in place of enhancing it.
namespace Synthesis {

// What a single card or skill allows. A skill may be missing, or have no entity.
/// It is the player's, and in no squad.
bool IsFree(const Card& card);
/// But for the slot that is left out; -1 leaves out none.
bool HasSkill(const Monster& card, Entities type, int ignoredSlot = -1);
bool AllSkillsMaxed(const Card& card);
/// The player has this one of its kind, and no other.
bool IsUnique(const Monster& card);
/// It has a next level, which research leads to as well.
bool IsEnhanceable(const BattleSkill* skill);
/// Its slot is open, and another skill can be copied into it.
bool IsReplaceable(const BattleSkill* skill);
/// `HasSkill(card, IsEnhanceable)`
bool HasSkill(const Card& card, bool (*fits)(const BattleSkill*));

// What two cards allow.
/// Both are the player's, and the sacrifice is in no squad. The rules below leave that to the
/// caller.
bool CanSacrifice(const Card& sacrifice, const Card& card);
/// One may be a variant of the other. Only such cards enhance each other.
bool IsSameKind(const Monster& a, const Monster& b);
/// What the card would become; none where the sacrifice does not promote it.
Ref<MonsterVariantTypeDefinition> VariantPromotion(const Monster& card, const Monster& sacrifice);
/// Where the skill can't be raised, the sacrifice may still promote the card.
bool CanEnhance(const Monster& card, const BattleSkill* skill, const Monster& sacrifice);
/// Without a slot: the sacrifice has acquired a skill itself.
bool CanAcquire(const Monster& card, const BattleSkill* slot, const Monster& sacrifice);

// What the player can do with the card and any of his others.
bool CanPromote(const Monster& card);
/// Any of its skills, or promote it.
bool CanEnhance(const Monster& card);
bool CanEnhance(const Monster& card, const BattleSkill* skill);
bool CanAcquire(const Monster& card, bool onlyEmptySlots);
bool CanAcquire(const Monster& card, const BattleSkill* slot);

// Chances, from 0 to 1. The premium attempt costs more; so does a retry.
float AcquireChance(const Card& card, const BattleSkill* skill, bool premium, int retries);
/// 0 for a commander.
float EnhanceChance(const Card& card, bool premium, int retries);
/// Each retry adds a share of what is missing.
float WithRetries(float chance, int retries, Rarities rarity);

struct Attempt {
  bool acquire = false;
  bool premium = false;
  bool retry = false;
};
/// By the rarity of the sacrifice. An error where the server has set no price.
ResourceAmount Cost(int skillLevel, Rarities rarity, Attempt attempt);
/// For the cost: that of the skill to change, or the highest of the card's own skill without one.
int LevelForCost(const BattleSkill* skill, const Card* card);
/// The souls that a card brings which the player gives up.
int SoulsFor(const Card& sacrifice);

}  // namespace Synthesis
