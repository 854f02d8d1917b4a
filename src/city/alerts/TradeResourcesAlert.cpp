/*
 * Sums up what lies queued for the player in the alliance's trade records, publishes the amounts
 * for display and sends one order to collect them. IsReady does the summing, so each Refresh that
 * asks it also renews the shown numbers. Orders, alliance updates and leaving the alliance lead to
 * a Refresh.
 */
#include "city/alerts/TradeResourcesAlert.h"

#include "engine/objects/Members.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/AllianceTrade.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(TradeResourcesAlert, TotalResources, ResourceAmounts)

namespace {

PlayerOrder Collection() { return PlayerOrder::Of<Server::CollectTradeResources>(); }

}  // namespace

bool TradeResourcesAlert::IsReady() {
  const Ref<Player> me = PlayerState::me;
  const Ref<AllianceData> alliance = AllianceState::GetAlliance(me->AllianceId, false);
  const Ref<AllianceMember> member = alliance ? alliance->GetMember(me->PlayerId) : nullptr;
  std::vector<ResourceAmount> waiting;
  int total = 0;
  if (member) {
    for (const auto& [type, request] : member->RequestedResources) {
      const int amount = request.Queued + request.PreviousQueue;
      // Either queue is enough: 0 in Queued and 5 in PreviousQueue count as 5, while 0 and 0 are
      // left out.
      if (request.Queued < 1 && request.PreviousQueue < 1) continue;
      waiting.emplace_back(type, amount);
      total += amount;
    }
  }
  // Set even without a member record, so old amounts give way to zero and an empty list.
  TotalResources = total;
  ResourceAmounts = waiting;
  // An open order keeps the alert from being ready, so the same goods aren't asked for twice.
  return !waiting.empty() && !Collection().IsOpen();
}

void TradeResourcesAlert::OnActivated() {
  const auto answered = [this](int, int status) {
    OnAnswered(status);
    if (IsRefused(status)) RefusalMessage::ShowIfRefused(status);  // what was lost still waits here
  };
  GameServer4X::Send(Server::CollectTradeResources{}, Collection().UntilAnswered({this, answered}));
}

void TradeResourcesAlert::OnEnable() {
  BuildingAlert::OnEnable();
  Listen(PlayerOrder::Changed, &TradeResourcesAlert::Refresh);
  Listen(AllianceState::OnAllianceUpdated, &TradeResourcesAlert::Refresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &TradeResourcesAlert::AskForTrade);
  Listen(AllianceState::OnPlayerLeftAlliance, &TradeResourcesAlert::Refresh);
  AskForTrade();
}

/// Once for each record of the alliance, which tells nothing of trades.
void TradeResourcesAlert::AskForTrade() {
  if (AllianceState::Instance->me) AllianceState::Instance->EnsureAllianceTradeRequested();
}
