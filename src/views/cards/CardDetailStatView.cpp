/*
 * Breaks one stat of a monster into its parts for display. Refresh also runs when Stat changes or
 * starting stats have been calculated, and takes its numbers from the monster's own breakdown. The
 * bonuses are rounded to tenths for reading, while the totals are worked out from the unrounded
 * stat bonus.
 */
#include "views/cards/CardDetailStatView.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/content/Assets.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/cards/Monster.h"
#include "net/GameServer4X.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(CardDetailStatView, Stat, StatName, MonsterTypeName, StatIcon, CanAddStatPoints,
        PassiveSkillsOnly, BaseValue, StatBonus, VariantBonus, ResearchBonus, AffinityBonus,
        SameRaceBonus, SkillBonus, StaticTotal, DynamicBonus, TotalValue, ViewBreakdownDialog)

namespace {

// The defaults stand for a stat that LookOf doesn't know: no name and the info icon.
struct StatLook {
  Strings name = Strings::NONE;
  const char* icon = "icons/info";
};

StatLook LookOf(Stats stat) {
  switch (stat) {
    case Stats::Speed:
      return {Strings::STAT_SPEED, "icons/speed"};
    case Stats::Attack:
      return {Strings::STAT_ATTACK, "icons/attack"};
    case Stats::Defence:
      return {Strings::STAT_DEFENCE, "icons/defence"};
    case Stats::Siege:
      return {Strings::STAT_SIEGE, "icons/siege"};
    case Stats::Range:
      return {Strings::STAT_RANGE, "icons/range"};
    case Stats::Intelligence:
      return {Strings::STAT_INTELLIGENCE, "icons/intelligence"};
    default:
      return {};
  }
}

/// So that it can be read.
float Tenths(float value) { return std::round(value * 10) / 10; }

}  // namespace

// CardStatsView counts spent points with the same test, so a change here alters what can be reset
// there as well.
bool CardDetailStatView::CanSpendPointsOn(::Stats stat) {
  using enum ::Stats;
  return stat == Speed || stat == Attack || stat == Defence || stat == Intelligence;
}

void CardDetailStatView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(Stat, &CardDetailStatView::Refresh);
  Listen(GameServer4X::_onCalculateStartingStats, &CardDetailStatView::Refresh);
}

void CardDetailStatView::Refresh() {
  NetworkItemView::Refresh();
  const StatLook look = LookOf(Stat);
  StatName = look.name == Strings::NONE ? "" : StringTable::GetString(look.name);
  StatIcon = Assets::Find<Sprite>(look.icon);
  const Ref<Monster> monster = RefCast<Monster>(Item());
  // For any other card the stat's name and icon are set, but the numbers stay as they were.
  if (!monster) return;
  const Ref<MonsterTypeDefinition> race = GameDefinitions::MonsterTypes[monster->Race];
  MonsterTypeName = race ? definitions::GetString(race->Labels, LabelTypes::Name) : "";
  CanAddStatPoints = !monster->IsFake && CanSpendPointsOn(Stat);
  PassiveSkillsOnly = Stat == ::Stats::Range;

  const CardDetailStat parts = monster->GetSingleStatBreakdown(Stat);
  BaseValue = std::floor(parts.BaseValue);
  StatBonus = Tenths(parts.StatBonus);
  SkillBonus = Tenths(parts.SkillBonus);
  VariantBonus = Tenths(parts.VariantBonus);
  // These three read 0 for Range, whatever the breakdown holds.
  AffinityBonus = PassiveSkillsOnly ? 0 : Tenths(parts.AffinityBonus);
  ResearchBonus = PassiveSkillsOnly ? 0 : Tenths(parts.ResearchBonus);
  SameRaceBonus = PassiveSkillsOnly ? 0 : Tenths(parts.SameRaceBonus);
  // With a base of 100.4, a bonus of 5.26 and a Total of 120.9, own is 100 + 5.26 = 105.26.
  // StaticTotal becomes 105, DynamicBonus floor(15.64) = 15 and TotalValue 120, so the two shown
  // parts add up to the shown total.
  const float own = BaseValue + parts.StatBonus;
  StaticTotal = std::floor(own);
  DynamicBonus = std::floor(parts.Total - own);
  TotalValue = StaticTotal + DynamicBonus;
}

void CardDetailStatView::ViewBreakdownDialog() {
  if (!Item()) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_stat_breakdown,
                          CardStatBreakdownDialogParameters{Item(), Stat}});
}
