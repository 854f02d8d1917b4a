/*
 * Lets the player divide one amount among resources by sliders, and sends the division to the
 * server. Refresh brings each view to the alliance's weight unless its slider was moved, and
 * UpdateResourceRequests turns the weights into amounts, also whenever a slider changes.
 * SendRequest sends them all, and a handled answer closes the page.
 */
#include "alliance/trade/RequestTradeResourcesDialog.h"

#include <algorithm>
#include <utility>

#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/AllianceTrade.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/alliance/MyAlliance.h"

MEMBERS(TradeResourceView, resource, Weight, RequestAmount, Percent, OnAmountChanged)
MEMBERS(RequestTradeResourcesDialog, TotalRequests, MaxRequests, Sending, AnySelected, SendRequest)

namespace {

/// As the alliance knows it.
float WeightOf(Resources type) {
  return AllianceState::me ? AllianceState::me->RequestedResources[type].Weight : 0;
}

/// As the player has asked for it.
bool IsKnown(const Server::ChangeResourceRequests& request) {
  return std::ranges::all_of(request.requestedResources, [](const auto& wanted) {
    return wanted.weight == WeightOf(wanted.type);
  });
}

PlayerOrder Request() { return PlayerOrder::Of<Server::ChangeResourceRequests>(); }

}  // namespace

void RequestTradeResourcesDialog::OnEnable() {
  ListenWhileOpen(AllianceState::OnAllianceUpdated, &RequestTradeResourcesDialog::AllianceUpdated);
  ListenWhileOpen(PlayerOrder::Changed, [this] { Sending = Request().IsOpen(); });
  // OnShow and Refresh work on this list, so it must be filled before they run.
  resourceViews_ = Object().GetAllInChildren<TradeResourceView>();
  for (const auto& view : resourceViews_) {
    Listen(view->Weight, &RequestTradeResourcesDialog::UpdateResourceRequests);
  }
}

void RequestTradeResourcesDialog::OnShow(const GuiPageParameters& parameters) {
  if (AllianceState::me) AllianceState::Instance->EnsureAllianceTradeRequested();
  // Makes each slider count as unmoved, so that Refresh drops what was left from last time.
  // OnReturn alone skips this, so unsent moves survive a visit to another page.
  for (const auto& view : resourceViews_) view->ShownWeight = view->Weight;
  OnReturn(parameters);
}

void RequestTradeResourcesDialog::OnReturn(const GuiPageParameters&) {
  Sending = Request().IsOpen();
  Refresh();
}

void RequestTradeResourcesDialog::AllianceUpdated(const Ref<AllianceData>& alliance) {
  if (alliance == MyAlliance()) Refresh();
}

void RequestTradeResourcesDialog::Refresh() {
  for (const auto& view : resourceViews_) {
    const float weight = WeightOf(view->resource);
    // Compares with the weight shown before, and stores the new one. If the alliance goes from 0.5
    // to 0.6, a slider moved to 0.8 stays there, while an unmoved one goes to 0.6.
    const bool isMoved = view->Weight != std::exchange(view->ShownWeight, weight);
    if (!isMoved) view->Weight = weight;
  }
  UpdateResourceRequests();
}

/// Who wants a little of everything wants less than he could.
void RequestTradeResourcesDialog::UpdateResourceRequests() {
  MaxRequests = GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxRequest);
  float weights = 0, total = 0;
  for (const auto& view : resourceViews_) weights += view->Weight;
  // Below a sum of 1 nothing is scaled up: a single slider at 0.5 asks for half of MaxRequests.
  // Above it they share: 1 and 0.5 of 1000 give 666 and 333. With all at 0, it also avoids a
  // division by zero.
  weights = std::max(weights, 1.0f);
  for (const auto& view : resourceViews_) {
    const float share = view->Weight / weights * float(MaxRequests.Value());
    view->RequestAmount = FloorToInt(share);
    view->Percent = ToInt(view->Weight * 100 / weights);
    // Adds the unrounded shares: 666 and 333 would make 999 where the player has asked for the
    // full 1000.
    total += share;
  }
  TotalRequests = ToInt(total + 0.5f);
  AnySelected = std::ranges::any_of(
      resourceViews_, [](const auto& view) { return view->Weight != WeightOf(view->resource); });
}

void RequestTradeResourcesDialog::SendRequest() {
  if (Sending) return;
  Server::ChangeResourceRequests request;
  for (const auto& view : resourceViews_) {
    // Resources at weight 0 go along too, so that a withdrawn wish reaches the server.
    request.requestedResources.push_back(
        {.type = view->resource, .weight = view->Weight, .requested = view->RequestAmount});
  }
  // Works on its own copy of the request and touches nothing of the dialog, so it can be sent
  // without an owner.
  const auto answered = [request](int, int told) {
    const int status = WithResult(told, IsKnown(request));
    RefusalMessage::ShowIfRefused(status);
    if (IsHandled(status)) {
      DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_trade_request);
    }
  };
  GameServer4X::Send(request, Request().UntilAnswered({kNoOwner, answered}));
}
