/*
 * Lets the player spread a monster's unspent stat points, preview the result and take spent points
 * back. Refresh reads the monster, ShowPoints derives the totals and FutureValues from
 * PointsAssigned, and ModifyPoints changes one of those at a time. The monster itself stays as it
 * is until ApplyStatPoints or a reset goes through Ask, which changes it at once, sends the
 * request and undoes the change if it is refused. Free guards these steps, so that a monster with
 * a request under way is left alone.
 */
#include "views/cards/CardStatsView.h"

#include <algorithm>

#include "engine/language/Numbers.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/player/PlayerState.h"
#include "model/player/PremiumPrice.h"
#include "model/store/SpendGate.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(CardStatsView, RequestStartingStats, RequestStatsDelayTime, CurrentValues, FutureValues,
        PointsAssigned, TotalPointsAssigned, PointsAvailable, HasPoints,
        TotalPointsAssignedLifetime, CanResetStats, NumberOfResetTokensOwned, HasResetToken,
        PremiumCost, ShowStatPointsDialog, ShowResetDialog, ApplyStatPoints, ResetStatPointsSoft,
        ResetStatPointsPremium)

namespace {

/// One at a time about the points of a monster: it shows at once what the other would change.
PlayerOrder ToChange(const Card& monster) {
  // Spending and resetting share this one order type, keyed by the monster's id, so each blocks
  // the other.
  return PlayerOrder::Of<Server::SpendStatPoints>(monster.InventoryId);
}

/// A request that changes a monster's stats, which show it at once. Where the server refuses it,
/// they are what they were.
template <class Request, class Change>
void Ask(const Ref<Monster>& monster, const Request& request, GuiPageIdentifier dialog,
         Change change) {
  // A copy, which has to be taken before change() alters the monster.
  const StatMap before = monster->Stats;
  change();
  const auto answered = [monster, before, dialog](int, int status) {
    if (IsRefused(status)) {
      for (Stats stat : CardStatsBreakdown::ContainedStats) monster->Stats.Set(stat, before[stat]);
    }
    DialogSystem::CloseCurrentPage(dialog);
    // Looked up anew, as the inventory may hold another object for this monster by the time of the
    // answer. StatPoints that differ from before count as proof that the request took effect.
    const Ref<Card> now = CardInventoryState::Instance->GetCard(monster->InventoryId);
    const bool isDone = now && now->Stats[Stats::StatPoints] != before[Stats::StatPoints];
    RefusalMessage::ShowIfRefused(WithResult(status, isDone));
  };
  GameServer4X::Send(request, ToChange(*monster).UntilAnswered(*monster, {kNoOwner, answered}));
}

}  // namespace

void CardStatsView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(GameServer4X::_onCalculateStartingStats, &CardStatsView::Refresh);
  Listen(PlayerState::_onUpdateMe, &CardStatsView::Refresh);
  Listen(PlayerOrder::Changed, &CardStatsView::ShowBusy);
}

/// Also with an order that was given before the monster was told anew.
void CardStatsView::ShowBusy() {
  NetworkBusy = Item() && (Item()->NetworkBusy || ToChange(*Item()).IsOpen());
}

void CardStatsView::Refresh() {
  NetworkItemView::Refresh();
  ShowBusy();
  // Points assigned to one monster must not carry over to the next, and a waiting request would be
  // made for the wrong one.
  if (Item() != shown_) {
    request_.Stop();
    BindingUtils::ClearValues(PointsAssigned);
    shown_ = Item();
  }
  const Ref<Monster> monster = RefCast<Monster>(Item());
  if (!monster) return;
  int spent = 0;
  for (::Stats stat : CardStatsBreakdown::ContainedStats) {
    const CardDetailStat parts = monster->GetSingleStatBreakdown(stat);
    CurrentValues[stat] = parts.BaseValue + parts.StatBonus;
    // Stats that take no points are left out: bonuses of 3 on Attack, 2 on Speed and 4 on Siege
    // give 5.
    if (CardDetailStatView::CanSpendPointsOn(stat)) spent += ToInt(parts.StatBonus);
  }
  TotalPointsAssignedLifetime = std::max(spent, 0);
  CanResetStats = spent > 0 && !monster->IsFake;
  NumberOfResetTokensOwned = PlayerState::me->GetResourceCurrentAmount(Resources::CardStatsReset);
  HasResetToken = NumberOfResetTokensOwned > 0;
  PremiumCost = ResourceAmount::Gold(PremiumPrice::Of(Resources::CardStatsReset, 1));
  ShowPoints();

  const bool isMissing = monster->StatsBreakdown && monster->StatsBreakdown->IsLocal();
  // Checking request_ keeps repeated refreshes from starting a second wait while one is running.
  if (RequestStartingStats && isMissing && !monster->IsFake && !request_) {
    request_ = StartTask(RequestLater());
  }
}

Task CardStatsView::RequestLater() {
  co_await Seconds(RequestStatsDelayTime);
  // Cleared so that a later refresh can ask again if the stats are still local.
  request_ = {};  // this task goes on
  if (const Ref<Monster> monster = RefCast<Monster>(Item()))
    monster->StatsBreakdown->RequestStats({});
}

void CardStatsView::ShowPoints() {
  const Ref<Monster> monster = RefCast<Monster>(Item());
  const int unspent =
      monster && monster->StatsBreakdown ? monster->StatsBreakdown->UnspentPoints : 0;
  int assigned = 0;
  for (const auto& [stat, points] : PointsAssigned) assigned += points;
  // With 3 assigned and 5 unspent, 2 stay available. If an update leaves only 2 unspent, all 3
  // assigned are dropped rather than cut to fit.
  if (assigned > unspent) {  // the server has told of others
    BindingUtils::ClearValues(PointsAssigned);
    assigned = 0;
  }
  TotalPointsAssigned = assigned;
  PointsAvailable = unspent - assigned;
  HasPoints = PointsAvailable > 0;
  for (const auto& [stat, value] : CurrentValues) {
    FutureValues[stat] = value + float(PointsAssigned[stat]);
  }
}

void CardStatsView::ModifyPoints(::Stats stat, int increment) {
  const int present = PointsAssigned[stat];
  // PointsAvailable already leaves out what is assigned here, hence the sum as the upper limit:
  // with 2 assigned and 3 available, +10 ends at 5 and -10 at 0.
  PointsAssigned[stat] = std::clamp(present + increment, 0, present + PointsAvailable);
  ShowPoints();
}

/// The player's monster, unless a request about it is on its way.
Ref<Monster> CardStatsView::Free() const {
  const Ref<Monster> monster = RefCast<Monster>(Item());
  return monster && !monster->IsFake && !NetworkBusy ? monster : nullptr;
}

void CardStatsView::ShowStatPointsDialog() {
  if (!Free()) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_stat_points, CardStatBreakdownDialogParameters{Item()}});
}

void CardStatsView::ShowResetDialog() {
  if (!Free()) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_reset_stat_points, CardStatBreakdownDialogParameters{Item()}});
}

void CardStatsView::ApplyStatPoints() {
  const Ref<Monster> monster = Free();
  if (!monster || TotalPointsAssigned == 0) return;
  Server::SpendStatPoints request{.cardId = monster->InventoryId};
  for (const auto& [stat, points] : PointsAssigned) {
    // Points given and taken back leave an entry of 0, which is not sent.
    if (points != 0) request.stats.push_back({.type = stat, .value = float(points)});
  }
  // The lambda can capture by reference, because Ask calls it before returning and doesn't keep
  // it.
  Ask(monster, request, GuiPageIdentifier::s_dialog_stat_points,
      [&] { monster->AssignStatPoints(request); });
}

static void AskToTakeBack(const Callback<void()>& confirmed) {
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ARE_YOU_SURE,
                                   .infoText = Strings::CARD_STATS_RESET_ALL_WARNING,
                                   .okAction = confirmed,
                                   .okText = Strings::BUTTON_TAKE_BACK_ALL,
                                   .cancelText = Strings::BUTTON_KEEP});
}

void CardStatsView::ResetStatPointsSoft() {
  AskToTakeBack({this, [this] { ResetStatPoints(false); }});
}

void CardStatsView::ResetStatPointsPremium() {
  AskToTakeBack({this, [this] {
                   // Gold is checked only after the warning is confirmed, and the reset runs only
                   // from the callback of that check.
                   SpendGate::CanAffordOrPromptForGold(
                       {PremiumCost}, StringTable::GetString(Strings::RESOURCE_CARD_STATS_RESET),
                       {this, [this] { ResetStatPoints(true); }});
                 }});
}

void CardStatsView::ResetStatPoints(bool premium) {
  // Asked again here, since the monster or its state may have changed while the dialogs were open.
  const Ref<Monster> monster = Free();
  if (!monster) return;
  Ask(monster, Server::ResetStatPoints{.cardId = monster->InventoryId, .spendPremium = premium},
      GuiPageIdentifier::s_dialog_reset_stat_points, [&] { monster->ResetStatPoints(); });
}
