/*
 * Keeps a synthesis choice consistent while cards and skills are put in, taken out or change
 * underneath it. The constructor settles the type first and then the skill, and a change of the
 * card goes through it by building a new object. Accepts holds the rules for a monster, and Put
 * applies them before it stores one. Chance, cost and promotion are worked out from the current
 * choice at each call, so they need no refreshing.
 */
#include "squads/synthesis/SynthesisChoice.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Numbers.h"
#include "model/cards/BattleSkill.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Synthesis.h"

namespace {

/// Every news of a card brings its skills as new objects.
std::string IdOf(const Ref<BattleSkill>& skill) { return skill ? skill->EntityId() : ""; }

/// Nobody loses a skill as long as a place is free, unless he says so.
Ref<BattleSkill> FirstChoice(const std::vector<Ref<BattleSkill>>& skills) {
  const auto free = std::ranges::find_if(skills, &BattleSkill::IsEmptySlot);
  return free != skills.end() ? *free : skills.empty() ? nullptr : skills.front();
}

}  // namespace

SynthesisChoice::SynthesisChoice(const SynthesisParameters& chosen) : chosen_(chosen) {
  // The type has to be settled before Skills is called, which filters by it. A card that could do
  // both, or no card at all, gives Enhance.
  if (Type() == SynthesisType::None) {
    const bool onlyAcquires =
        Card() && !Synthesis::CanEnhance(*Card()) && Synthesis::CanAcquire(*Card(), false);
    chosen_.Type = onlyAcquires ? SynthesisType::Acquire : SynthesisType::Enhance;
  }
  const std::vector<Ref<BattleSkill>> skills = Skills();
  const auto same = std::ranges::find(skills, IdOf(Skill()), IdOf);
  chosen_.Skill = same != skills.end() ? *same : FirstChoice(skills);
}

std::vector<Ref<BattleSkill>> SynthesisChoice::Skills() const {
  std::vector<Ref<BattleSkill>> skills;
  if (!Card()) return skills;
  std::ranges::copy_if(Card()->Skills, std::back_inserter(skills), [this](const auto& skill) {
    return IsAcquire() ? Synthesis::CanAcquire(*Card(), skill.get())
                       : Synthesis::CanEnhance(*Card(), skill.get());
  });
  return skills;
}

Ref<BattleSkill> SynthesisChoice::SacrificedSkill() const {
  if (!Sacrifice()) return {};
  // Only the skill in active slot 0 is passed on; a sacrifice with none there gives null.
  const auto own = std::ranges::find(Sacrifice()->Skills, 0, &BattleSkill::ActiveSlot);
  return own == Sacrifice()->Skills.end() ? nullptr : *own;
}

bool SynthesisChoice::IsReady() const {
  if (!Card() || !Sacrifice()) return false;
  // Without a skill one case is left: enhancing a card whose skills are all maxed.
  return Skill() || (!IsAcquire() && Synthesis::AllSkillsMaxed(*Card()));
}

bool SynthesisChoice::Accepts(const Monster& monster) const {
  if (!Card()) {
    return IsAcquire() ? Synthesis::CanAcquire(monster, false) : Synthesis::CanEnhance(monster);
  }
  if (!Synthesis::CanSacrifice(monster, *Card())) return false;
  if (IsAcquire()) return Skill() && Synthesis::CanAcquire(*Card(), Skill().get(), monster);
  return Synthesis::IsSameKind(*Card(), monster) &&
         Synthesis::CanEnhance(*Card(), Skill().get(), monster);
}

bool SynthesisChoice::Put(const Ref<Monster>& monster) {
  if (!Accepts(*monster)) return false;
  // A further sacrifice replaces the one before. A first card goes through the constructor, which
  // picks the skill for it.
  if (Card()) {
    chosen_.Sacrifice = monster;
  } else {
    *this = SynthesisChoice({.Type = Type(), .Card = monster});
  }
  return true;
}

void SynthesisChoice::Remove(const Monster& monster) {
  if (Card().get() == &monster) *this = SynthesisChoice({.Type = Type()});
  if (Sacrifice().get() == &monster) chosen_.Sacrifice = {};
}

void SynthesisChoice::Check() {
  const auto& owned = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  // Kept aside because `*this` is overwritten below. The sacrifice comes back only through Put,
  // which tests it against the renewed card and skill. If the chosen skill has reached its limit
  // and another took its place, the ids differ and the sacrifice stays out.
  const Ref<Monster> sacrifice = Sacrifice();
  const std::string skill = IdOf(Skill());
  SynthesisParameters left = chosen_;
  left.Sacrifice = {};
  if (left.Card && !owned.ContainsKey(left.Card->InventoryId)) left.Card = {};
  *this = SynthesisChoice(left);
  const bool isSame = Card() && IdOf(Skill()) == skill;
  if (isSame && sacrifice && owned.ContainsKey(sacrifice->InventoryId)) Put(sacrifice);
}

/// The sacrifice's skill may not go into another place.
void SynthesisChoice::ChooseSkill(const Ref<BattleSkill>& skill) {
  // Choosing the same skill again must not cost an acquire its sacrifice.
  if (skill == Skill() || !std::ranges::count(Skills(), skill)) return;
  chosen_.Skill = skill;
  if (IsAcquire()) chosen_.Sacrifice = {};
}

int SynthesisChoice::Chance(bool premium) const {
  if (!Card()) return 0;
  const float chance = IsAcquire()
                           ? Synthesis::AcquireChance(*Card(), SacrificedSkill().get(), premium, 0)
                           : Synthesis::EnhanceChance(*Card(), premium, 0);
  // A chance of 0.35 becomes 35.
  return RoundToInt(chance * 100);
}

ResourceAmount SynthesisChoice::Cost(bool premium) const {
  // The card or the sacrifice must be there, as one of them is dereferenced for its rarity.
  const Ref<Monster>& measure = Sacrifice() ? Sacrifice() : Card();
  return Synthesis::Cost(Synthesis::LevelForCost(Skill().get(), Card().get()), measure->CardRarity,
                         {.acquire = IsAcquire(), .premium = premium});
}

Ref<MonsterDefinition> SynthesisChoice::Promotion() const {
  if (IsAcquire() || !Card() || !Sacrifice()) return {};
  const auto variant = Synthesis::VariantPromotion(*Card(), *Sacrifice());
  if (!variant) return {};
  // Both have to match: the variant that the two cards lead to, and the base of the card, so that
  // it is not turned into a monster of another base.
  return GameDefinitions::Monsters.FindValue([&](const Ref<MonsterDefinition>& monster) {
    return monster->Variant == variant->uniqueId &&
           monster->VariantBase == Card()->Definition()->VariantBase;
  });
}
