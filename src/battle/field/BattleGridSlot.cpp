/*
 * Keeps the signs beside a fighter in step with its bindings. The troop bar listens to two stats,
 * the effect layout to one counter for each icon. When one changes, Refresh works out the whole
 * picture anew from the current values, so the order of the changes doesn't matter.
 */
#include "battle/field/BattleGridSlot.h"

#include <algorithm>

#include "core/EnumUtils.h"
#include "engine/assets/FontAsset.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Slider.h"
#include "enums/Rarities.h"
#include "enums/SkillEffectTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"

ENUM_MEMBERS(BattleGridSlotHighlightState, Empty, Inactive, Active, Dead)
MEMBERS(BattleGridSlotBindings, Highlight, SquadGridType, IsTeamCasting)
MEMBERS(BattleGridSlotOccupantBindings, BuffRoot, SkillRoot, BasicAttackRoot, HUDRoot, EffectsRoot,
        Name, Rarity, Team, SquadGridType, Stats, IsCasting, IsTeamCasting, IsTargeted, Skill,
        SkillOutcomeText, SkillOutcomeColor, SkillOutcomeFont, IsSkillOutcomeStatBuff,
        SkillOutcomeEffects, SkillOutcomeEffectsActive)
MEMBERS(BattleTroopBar, bar, fill, many, half, few)
MEMBERS(BattleSkillEffectLayout, icons, mark, fighter)
MEMBERS(SiegedBuilding, effect, undamagedInstance, destroyedInstance, land, banner, foot)

void BattleTroopBar::OnEnable() {
  auto& stats = Object().Get<BattleGridSlotOccupantBindings>()->Stats;
  Listen(std::tie(stats[Stats::TroopCount], stats[Stats::FinalTroopCount]),
         &BattleTroopBar::Refresh);
}

void BattleTroopBar::Refresh() {
  auto& stats = Object().Get<BattleGridSlotOccupantBindings>()->Stats;
  // At least 1, so that a total of zero doesn't lead to a division by zero.
  const float left = stats[Stats::TroopCount], all = std::max(1.0f, *stats[Stats::FinalTroopCount]);
  bar->value = left / all;
  fill->Object().SetActive(left > 0);
  // Of 100 troops, 51 still count as many, 50 and 26 as half, and 25 as few.
  fill->sprite = left * 2 > all ? many : left * 4 > all ? half : few;
}

void BattleSkillEffectLayout::OnEnable() {
  for (const auto& [name, icon] : icons) {
    Listen(fighter->SkillOutcomeEffects[EnumUtils::Parse<SkillEffectTypes>(name)],
           &BattleSkillEffectLayout::Refresh);
  }
}

void BattleSkillEffectLayout::Refresh() {
  std::size_t shown = 0;
  for (const auto& [name, icon] : icons) {
    if (fighter->SkillOutcomeEffects[EnumUtils::Parse<SkillEffectTypes>(name)] <= 0) continue;
    // Marks are reused and never destroyed here, so there are as many as were ever shown at once.
    // If three effects become one, the first mark takes its icon and the loop at the end hides the
    // other two.
    if (shown == marks_.size()) {
      marks_.push_back(&SceneObject::Clone(*mark, mark->GetTransform().Parent()));
    }
    marks_[shown]->Find("icon")->Get<Image>()->sprite = icon;
    marks_[shown++]->SetActive(true);
  }
  for (; shown < marks_.size(); ++shown) marks_[shown]->SetActive(false);
}

// An effect that is listed without a sprite counts as having no icon.
bool BattleSkillEffectLayout::HasIcon(SkillEffectTypes effect) const {
  const auto icon = icons.find(EnumName(effect));
  return icon != icons.end() && icon->second;
}
