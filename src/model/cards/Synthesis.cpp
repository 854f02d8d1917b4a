/*
 * Decides what a monster can gain when another is sacrificed to it, and at what chance and price.
 * Enhancing raises a skill or promotes the variant, while acquiring puts the sacrifice's own skill
 * into a slot. Checks that are given a sacrifice judge that pair; those without one go through
 * HasSacrifice, which tries the pair check on the player's real monsters. Chances and costs come
 * from global settings, store items and the rarity definitions. Nothing is stored here: the
 * answers follow from the cards, the inventory and the definitions at the time of the call.
 */
#include "model/cards/Synthesis.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/SkillSubTypes.h"
#include "enums/Stats.h"
#include "enums/StoreItems.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/Entity.h"

namespace {

// Added to the base chance for each level of the skill: level 5 adds 0.1.
constexpr float kAcquireChancePerSkillLevel = 0.02f;

Ref<Entity> EntityOf(const BattleSkill* skill) { return skill ? skill->Entity() : nullptr; }

bool IsSkill(const Entity& entity) { return entity.Category() == EntityCategories::MonsterSkill; }

/// None for a card whose kind is not defined.
Monsters BaseOf(const Monster& card) {
  const Ref<MonsterDefinition> definition = card.Definition();
  return definition ? definition->VariantBase : Monsters();
}

// A skill that is not valid, or has no entity or definition, does not count as modifying.
bool Modifies(const BattleSkill& skill) {
  const Ref<Entity> entity = skill.Entity();
  return skill.IsValid && entity && entity->Definition() &&
         std::ranges::count(entity->Definition()->skillSubTypes, SkillSubTypes::Modify) > 0;
}

/// What a sacrificed card passes on; null where it has none.
const BattleSkill* OwnSkill(const Monster& card) {
  for (const Ref<BattleSkill>& skill : card.Skills) {
    // Slot 0 holds the skill that is passed on; skills in other slots are not.
    if (skill->IsValid && skill->ActiveSlot == 0) return skill.get();
  }
  return nullptr;
}

/// The card keeps one skill of a type, and one that modifies others.
bool HasRoomFor(const Monster& card, const BattleSkill& slot, const BattleSkill& added) {
  const Ref<Entity> entity = added.Entity();
  if (!entity || !entity->Definition() || !entity->Definition()->canDelete) return false;
  // The slot to be filled is left out, since its present skill gives way. The same holds for the
  // search for a modifying skill below.
  if (Synthesis::HasSkill(card, entity->Type, slot.ActiveSlot)) return false;
  return !Modifies(added) || std::ranges::none_of(card.Skills, [&](const auto& skill) {
    return skill->ActiveSlot != slot.ActiveSlot && Modifies(*skill);
  });
}

/// Whether any of the player's monsters could be sacrificed.
template <class Fits>
bool HasSacrifice(const Monster& card, Fits fits) {
  using Group = CardInventoryState::Group;
  // A fake card is refused before the inventory is searched.
  if (card.IsFake) return false;
  return std::ranges::any_of(
      CardInventoryState::Instance->GetMonsters(Group::Real), [&](const auto& entry) {
        return fits(*entry.value) && Synthesis::CanSacrifice(*entry.value, card);
      });
}

}  // namespace

bool Synthesis::IsFree(const Card& card) { return !card.IsFake && !card.IsInSquad(); }

// Walks the places of the kind, not the skills of the card. A place whose skill has no entity yet
// counts as holding the skill of the definition, so a skill still to be opened is found as well.
// Without a definition there are no places and the answer is false.
bool Synthesis::HasSkill(const Monster& card, Entities type, int ignoredSlot) {
  const Ref<MonsterDefinition> definition = card.Definition();
  const int slots = definition ? int(definition->Skills.size()) : 0;
  for (int i = 0; i < slots; ++i) {
    if (i == ignoredSlot) continue;
    const Ref<Entity> own = i < int(card.Skills.size()) ? card.Skills[i]->Entity() : nullptr;
    if ((own ? own->Type : definition->Skills[i]) == type) return true;
  }
  return false;
}

// True for a card without skills; false as soon as one skill has no entity.
bool Synthesis::AllSkillsMaxed(const Card& card) {
  return std::ranges::all_of(card.Skills, [](const auto& skill) {
    const Ref<Entity> entity = skill->Entity();
    return entity && entity->IsAtMaxLevel();
  });
}

// True if the player's monsters of this base kind consist of this very card. An empty result gives
// false, so a card that is not among them is not unique.
bool Synthesis::IsUnique(const Monster& card) {
  const auto same = CardInventoryState::Instance->GetMonstersByType(BaseOf(card));
  return !same.empty() && std::ranges::all_of(same, [&](const auto& other) {
    return other->InventoryId == card.InventoryId;
  });
}

// Level 0 passes here as well, so callers that need a learnt skill also check that the level is
// above 0.
bool Synthesis::IsEnhanceable(const BattleSkill* skill) {
  const Ref<Entity> entity = EntityOf(skill);
  return entity && IsSkill(*entity) && entity->Level < entity->MaxLevel();
}

// The skill in slot 0 stays with the card, and a slot at level 0 is not open to replacement.
bool Synthesis::IsReplaceable(const BattleSkill* skill) {
  const Ref<Entity> entity = EntityOf(skill);
  return entity && skill->ActiveSlot != 0 && entity->Level > 0;
}

bool Synthesis::HasSkill(const Card& card, bool (*fits)(const BattleSkill*)) {
  return std::ranges::any_of(card.Skills, [&](const auto& skill) { return fits(skill.get()); });
}

// The squad matters for the sacrifice alone; the card that gains may be in one.
bool Synthesis::CanSacrifice(const Card& sacrifice, const Card& card) {
  return sacrifice.InventoryId != card.InventoryId && !card.IsFake && IsFree(sacrifice);
}

bool Synthesis::IsSameKind(const Monster& a, const Monster& b) {
  // Two cards without definitions both have the default base, so the second test keeps them from
  // passing as the same kind.
  return BaseOf(a) == BaseOf(b) && BaseOf(a) != Monsters();
}

// Gives the variant the card would become, or null if the sacrifice is no variant, a definition is
// missing or the variant would stay as it is.
Ref<MonsterVariantTypeDefinition> Synthesis::VariantPromotion(const Monster& card,
                                                              const Monster& sacrifice) {
  const Ref<MonsterDefinition> from = card.Definition(), by = sacrifice.Definition();
  if (!from || !by || !by->IsVariant()) return {};
  const Ref<MonsterVariantTypeDefinition> now = GameDefinitions::MonsterVariantTypes[from->Variant];
  if (!now) return {};
  const MonsterVariantTypes promoted = now->GetPromotionFromSacrifice(by->Variant);
  return promoted == from->Variant ? nullptr : GameDefinitions::MonsterVariantTypes[promoted];
}

bool Synthesis::CanEnhance(const Monster& card, const BattleSkill* skill,
                           const Monster& sacrifice) {
  // A learnt skill below its maximum needs a sacrifice of the same kind. With a null, unlearnt or
  // maxed skill, a promotion of the variant is what is left to gain.
  const bool canRise = IsEnhanceable(skill) && skill->Level() > 0;
  return canRise ? IsSameKind(card, sacrifice) : bool(VariantPromotion(card, sacrifice));
}

bool Synthesis::CanAcquire(const Monster& card, const BattleSkill* slot, const Monster& sacrifice) {
  if (!slot) {
    return std::ranges::any_of(sacrifice.Skills, [](const auto& skill) {
      return skill->ActiveSlot != 0 && skill->IsValid;
    });
  }
  const BattleSkill* added = OwnSkill(sacrifice);
  // The order matters: the skill must exist before it is dereferenced. Then the slot must be
  // replaceable and accept the skill, and the rest of the card must have room for it.
  return added && IsReplaceable(slot) && slot->CanSynthesisAcquire(*added) &&
         HasRoomFor(card, *slot, *added);
}

bool Synthesis::CanPromote(const Monster& card) {
  return HasSacrifice(card, [&](const Monster& other) {
    return IsSameKind(card, other) && VariantPromotion(card, other);
  });
}

bool Synthesis::CanEnhance(const Monster& card) {
  // One learnt skill below its maximum is enough to make any free monster of the same kind useful;
  // otherwise a promotion must be possible.
  const bool canRise = HasSkill(
      card, [](const BattleSkill* skill) { return IsEnhanceable(skill) && skill->Level() > 0; });
  return (canRise &&
          HasSacrifice(card, [&](const Monster& other) { return IsSameKind(card, other); })) ||
         CanPromote(card);
}

bool Synthesis::CanEnhance(const Monster& card, const BattleSkill* skill) {
  const Ref<Entity> entity = EntityOf(skill);
  // Rules out the cases in which the pair check would turn to promotion, so true here means that
  // this skill can rise.
  if (!entity || entity->Level < 1 || entity->Level >= entity->MaxLevel()) return false;
  return HasSacrifice(card, [&](const Monster& other) {
    return IsSameKind(card, other) && CanEnhance(card, skill, other);
  });
}

bool Synthesis::CanAcquire(const Monster& card, bool onlyEmptySlots) {
  return HasSacrifice(card, [&](const Monster& other) {
    // Tries every slot of the card against each possible sacrifice and stops at the first pair
    // that works.
    return std::ranges::any_of(card.Skills, [&](const auto& slot) {
      return (!onlyEmptySlots || slot->IsEmptySlot()) && CanAcquire(card, slot.get(), other);
    });
  });
}

bool Synthesis::CanAcquire(const Monster& card, const BattleSkill* slot) {
  // The null test matters, as the pair check would take a null slot for no choice and apply
  // another rule.
  return slot &&
         HasSacrifice(card, [&](const Monster& other) { return CanAcquire(card, slot, other); });
}

float Synthesis::WithRetries(float chance, int retries, Rarities rarity) {
  const Ref<RarityDefinition> definition = GameDefinitions::Rarities[rarity];
  if (chance >= 1 || !definition) return chance;
  // Each retry closes a share of the gap to 1, so gains shrink: from 0.5 with a boost of 0.2, two
  // retries give 0.6 and then 0.68.
  for (int i = 0; i < retries; ++i) chance += (1 - chance) * definition->retryBoost;
  return chance;
}

float Synthesis::AcquireChance(const Card& card, const BattleSkill* skill, bool premium,
                               int retries) {
  using enum GlobalSettings;
  const float base = GameDefinitions::GlobalSettingAsFloat(
      premium ? SynthesisAcquireChancePremium : SynthesisAcquireChanceStandard);
  const Ref<Entity> entity = EntityOf(skill);
  if (!entity) return base;
  // Capped at 1 before the retries: a base of 0.3 and level 10 give 0.5. Without a skill the bare
  // base was returned above, with no retries counted.
  const float chance = std::min(base + float(entity->Level) * kAcquireChancePerSkillLevel, 1.0f);
  return WithRetries(chance, retries, card.CardRarity);
}

// The chance is that of the rarity in the definition. A card that is no monster, or lacks a
// definition, gets 0.
float Synthesis::EnhanceChance(const Card& card, bool premium, int retries) {
  const auto* monster = dynamic_cast<const Monster*>(&card);
  const Ref<MonsterDefinition> definition = monster ? monster->Definition() : nullptr;
  const Ref<RarityDefinition> rarity =
      definition ? GameDefinitions::Rarities[definition->CardRarity] : nullptr;
  if (!rarity) return 0;
  const float chance = rarity->Stats[premium ? Stats::PremiumChance : Stats::Chance];
  return WithRetries(chance, retries, definition->CardRarity);
}

ResourceAmount Synthesis::Cost(int skillLevel, Rarities rarity, Attempt attempt) {
  using enum StoreItems;
  const auto item = [&](StoreItems standard, StoreItems premium, StoreItems retry) {
    // A retry has its own price and takes precedence over premium.
    return GameDefinitions::StoreItems[attempt.retry     ? retry
                                       : attempt.premium ? premium
                                                         : standard];
  };
  const Ref<StoreItem> price = attempt.acquire ? item(AcquireSoft, AcquirePremium, AcquireRetry)
                                               : item(EnhanceSoft, EnhancePremium, EnhanceRetry);
  const Ref<RarityDefinition> definition = GameDefinitions::Rarities[rarity];
  float multiplier = 1;
  if (definition && attempt.acquire) {
    multiplier = definition->acquireCostMultiplier;
  } else if (definition && std::size_t(skillLevel) < definition->enhanceCostMultiplier.size()) {
    multiplier = definition->enhanceCostMultiplier[std::size_t(skillLevel)];
  }
  // Rounded up, so a fraction costs a full unit: 1.5 times 25 gives 38.
  return {price->Cost.Type, ToInt(std::ceil(multiplier * float(price->Cost.Amount)))};
}

// Without a skill the maximum level of the card's first skill is used; 0 if that cannot be found
// either.
int Synthesis::LevelForCost(const BattleSkill* skill, const Card* card) {
  if (const Ref<Entity> entity = EntityOf(skill)) return entity->Level;
  if (!card || card->Skills.empty()) return 0;
  const Ref<Entity> own = card->Skills.front()->Entity();
  return own ? own->MaxLevel() : 0;
}

// A rarity without a definition yields 0.
int Synthesis::SoulsFor(const Card& sacrifice) {
  const Ref<RarityDefinition> rarity = GameDefinitions::Rarities[sacrifice.CardRarity];
  return rarity ? rarity->discardValue : 0;
}
