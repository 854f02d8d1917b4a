/*
 * Fills the result panel once the replay stands at its end. A change of `IsFinished` leads to
 * `Refresh`, which takes the outcome from the last wave's report, the troops left from the
 * playback, and the loot from all waves. Losses are read from the fighters' present stats, so they
 * hold for the moment that the timeline shows.
 */
#include "battle/replay/BattleResultView.h"

#include <algorithm>

#include "engine/world/SpriteRenderer.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/arena/ArenaState.h"
#include "texts/StringTable.h"
#include "views/resources/ResourceView.h"

MEMBERS(BattleLossView, Figure, Base, Leads, Lost)
LIST(BattleLossListView, BattleLossView)
MEMBERS(BattleResultView, playback, losses, loot, IsShown, HasWon, HasLost, IsUndecided,
        AttackersLeft, DefendersLeft, WithoutLoot, Hide, Refresh)

namespace {

bool IsLeader(const Ref<BattleLoss>& loss) { return loss->leads; }

/// Healing may leave more than came.
std::string TextOf(float left, float atFirst) {
  return left > atFirst ? Format("{0:N0}", left)
                        : Format(StringTable::GetString(Strings::AMOUNT_OF), left, atFirst);
}

/// The place itself may be lost.
Strings FateOfPlace(const BattleLogReport& battle) {
  if (battle.TookLand()) return Strings::BATTLE_LAND_TAKEN;
  // The total must be above 0, or a place that never had hit points would count as broken with its
  // 0 remaining.
  const bool isBroken = battle.AttackerWon() && battle.IsSiegable() &&
                        battle.battleObjectiveTotalHP > 0 && battle.battleObjectiveRemainingHP == 0;
  return isBroken ? Strings::BATTLE_DEFENCES_BROKEN : Strings::BATTLE_NOTHING_TO_TAKE;
}

}  // namespace

void BattleLossView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  Figure = Item()->figure;
  Base = Item()->base;
  Leads = Item()->leads;
  // Stays empty without a loss, also for somebody healed beyond his number, whose loss is
  // negative.
  Lost = Item()->troops > 0 ? Format("- {0:N0}", Item()->troops) : "";
}

void BattleResultView::OnEnable() { Listen(playback->IsFinished, &BattleResultView::Refresh); }

void BattleResultView::Refresh() {
  // Also hides the panel when the player goes back from the end. Without waves there is no last
  // one to read below.
  IsShown = playback->IsFinished && !playback->Waves().empty();
  if (!IsShown) return;
  const BattleWave& last = playback->Waves().back();
  const BattleLogReport& report = *last.Log->Report;
  IsUndecided = report.unfinished;
  HasWon = report.IsVictorious();
  HasLost = report.IsDefeat();
  AttackersLeft = TextOf(playback->AttackerTroops, playback->AttackerTroopsAtFirst);
  DefendersLeft = TextOf(playback->DefenderTroops, playback->DefenderTroopsAtFirst);
  WithoutLoot = FateOfPlace(report);
  // Only the side that the report was written for sees its losses.
  ShowLosses(report.attackersPerspective ? *last.Attackers : *last.Defenders);
  std::vector<ResourceAmount> won;
  for (const BattleWave& wave : playback->Waves()) {
    if (!HasLost) won.insert(won.end(), wave.Log->Loot.begin(), wave.Log->Loot.end());
  }
  // The contest is asked only after a victory whose logs hold no loot.
  loot->SetItems(HasWon && won.empty() ? ArenaLoot() : won);
}

/// The player collects it at the contest.
std::vector<ResourceAmount> BattleResultView::ArenaLoot() const {
  std::vector<std::string> ids;
  for (const BattleWave& wave : playback->Waves()) ids.push_back(wave.Log->Id);
  const ArenaState& arena = *ArenaState::Instance;
  if (!arena.IsPlayingBattle(ids)) return {};
  const Ref<ArenaContest> contest = arena.Contests[arena.ContestId];
  // Loot that has been claimed is not shown again.
  return contest->HasClaimedLoot ? std::vector<ResourceAmount>() : contest->Loot;
}

void BattleResultView::ShowLosses(const BattleTeam& team) {
  std::vector<Ref<BattleLoss>> all;
  for (const auto& [place, slot] : team.Slots) {
    const auto spriteOf = [&](const char* part) {
      const Handle<SceneObject> object = slot->AnimationRoot->Find(part);
      return object ? object->Get<SpriteRenderer>()->sprite : Handle<Sprite>();
    };
    auto& stats = slot->OccupantBindings->Stats;
    if (!spriteOf("face")) continue;  // it stands for a building
    const bool leads = place == SquadGridTypes::Commander;
    // With 300 for the final count and 60 for the present one, the loss is 240.
    all.push_back(New<BattleLoss>(spriteOf("face"), spriteOf("base"), leads,
                                  stats[Stats::FinalTroopCount] - stats[Stats::TroopCount]));
  }
  // If nobody lost troops, the list stays empty instead of showing fighters without a number.
  if (std::ranges::none_of(all, [](const auto& one) { return one->troops > 0; })) all.clear();
  // Leaders come first; the rest keep the order of their slots.
  std::ranges::stable_partition(all, &IsLeader);
  losses->SetItems(all);
}
