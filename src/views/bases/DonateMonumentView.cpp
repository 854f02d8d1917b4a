/*
 * Runs the form for giving resources to the monument, and the list of past gifts. A monument
 * update or a change in the player's resources leads to Refresh, which works out what is still
 * needed, what the player has and what he can give, and trims his choice to that. The sliders
 * choose a fraction of that maximum, so they rely on Refresh having run before. Donate turns the
 * choice into one message and empties the form. The list of gifts is filled by an event, not by
 * the answer to its request.
 */
#include "views/bases/DonateMonumentView.h"

#include <algorithm>
#include <cmath>

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/widgets/Slider.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/MonumentStates.h"
#include "enums/Resources.h"
#include "model/alliance/DonationRecord.h"
#include "model/bases/MonumentState.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/PlayerOrder.h"
#include "protocol/Monument.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/bases/MonumentView.h"

MEMBERS(DonateMonumentView, DonateAmountResources, TotalNeededResources, NeededAmountResources,
        CanDonate, Sliders, Donate, InitiateUpgrade, SetDonationAmountWood, SetDonationAmountStone,
        SetDonationAmountIron, SetDonationAmountMana, SetDonationAmountSouls)
MEMBERS(MonumentDonationsView, Loading, DonationsList)

namespace {

// Refresh, the reset and the message all loop over these. A resource added here also needs a
// slider method of its own below.
constexpr Resources kGiven[] = {Resources::Wood, Resources::Stone, Resources::Iron, Resources::Mana,
                                Resources::Souls};

/// Others give for the monument, too: what became of the player's gift shows in his stores.
std::int64_t Stores() {
  std::int64_t sum = 0;
  for (const Resources type : kGiven) sum += PlayerState::StockOf(type);
  return sum;
}

// Asking whether a gift is open and sending one both go through this, so they mean the same order.
PlayerOrder Gift() { return PlayerOrder::Of<Server::DonateToMonument>(); }

void Close() { DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_monument_donate); }

}  // namespace

void DonateMonumentView::OnEnable() {
  // Runs once by hand, so that the form is filled without waiting for an event.
  OnMonumentUpdated();
  Listen(MonumentState::_onMonumentUpdate, &DonateMonumentView::OnMonumentUpdated);
  Listen(PlayerState::_onUpdatePlayerResources, &DonateMonumentView::Refresh);
  Listen(PlayerOrder::Changed, &DonateMonumentView::ShowWhetherHeCan);
}

/// What was chosen for one step is not given for the next.
void DonateMonumentView::OnMonumentUpdated() {
  // The old monument is kept for the comparison before SetMonument replaces it. A new step is
  // noticed only if the update brings another object: one changed in place would equal itself.
  const Ref<const Monument> before = monument_, now = MonumentState::Instance->Monument;
  // An empty side counts as a new step, as on a first call. A form enabled again within the same
  // step keeps its choice.
  const bool isSameStep =
      before && now && before->State == now->State && before->Level == now->Level;
  SetMonument(now);
  if (!isSameStep) ResetDonationAmount();
  // Without a monument Refresh has returned early and the old figures still stand, so the page is
  // closed.
  if (!now || !now->Exists) DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_monument_donate});
}

void DonateMonumentView::SetMonument(Ref<const Monument> monument) {
  monument_ = std::move(monument);
  Refresh();
}

void DonateMonumentView::Refresh() {
  if (!monument_) return;
  const bool isForNextLevel = monument_->State == MonumentStates::ResourceDonation;
  // While resources are given, the cost stands in the tier of the next level: at level 3 that is
  // tier 4, in other states tier 3. Without a tier the costs are 0, and so is what can be given.
  const Ref<MonumentTierDefinition> tier =
      GameDefinitions::MonumentTierDefinitions[monument_->Level + (isForNextLevel ? 1 : 0)];
  for (const Resources type : kGiven) {
    const std::int64_t cost = tier ? tier->Resources[type] : 0;
    TotalNeededResources[type] = cost;
    // With a cost of 1000, 700 given and a stock of 200, 300 are needed and 200 can be given; a
    // choice of 250 is cut to 200. Had members given 1200, the need would be 0, not -200.
    NeededAmountResources[type] = std::max<std::int64_t>(0, cost - monument_->ResourceTotals[type]);
    PlayerAmountResources[type] = PlayerState::StockOf(type);
    MaxDonationResources[type] =
        std::min(*NeededAmountResources[type], *PlayerAmountResources[type]);
    // Only lowers the choice: when the maximum grows, the chosen amount stays.
    DonateAmountResources[type] =
        std::min(*DonateAmountResources[type], *MaxDonationResources[type]);
  }
  ShowWhetherHeCan();
}

void DonateMonumentView::ShowWhetherHeCan() {
  const bool hasChosen = std::ranges::any_of(
      kGiven, [this](Resources type) { return *DonateAmountResources[type] > 0; });
  CanDonate = hasChosen && !Gift().IsOpen();
}

void DonateMonumentView::SetDonationAmount(float part, Resources type) {
  // Rounding to thousandths removes float error before the cut to whole units: 0.7f is slightly
  // below 0.7 and would give 6 of 10, but rounded it gives 7.
  const double rounded = std::clamp(std::round(double(part) * 1000) / 1000, 0.0, 1.0);
  const std::int64_t most = MaxDonationResources[type];
  // Above 2^53 the conversion to double can round up, so a full slider could pass the maximum
  // without this limit.
  DonateAmountResources[type] = std::min(most, std::int64_t(rounded * double(most)));
  ShowWhetherHeCan();
}

// The fraction does not say which resource it is for, hence one method for each slider.
void DonateMonumentView::SetDonationAmountWood(float part) {
  SetDonationAmount(part, Resources::Wood);
}
void DonateMonumentView::SetDonationAmountStone(float part) {
  SetDonationAmount(part, Resources::Stone);
}
void DonateMonumentView::SetDonationAmountIron(float part) {
  SetDonationAmount(part, Resources::Iron);
}
void DonateMonumentView::SetDonationAmountMana(float part) {
  SetDonationAmount(part, Resources::Mana);
}
void DonateMonumentView::SetDonationAmountSouls(float part) {
  SetDonationAmount(part, Resources::Souls);
}

void DonateMonumentView::ResetDonationAmount() {
  // Amounts and sliders are stored apart; both go to zero, or a slider would show a part that is
  // no longer chosen.
  for (const Resources type : kGiven) DonateAmountResources[type] = 0;
  for (const Handle<Slider>& slider : Sliders) {
    if (slider) slider->value = 0;
  }
  ShowWhetherHeCan();
}

void DonateMonumentView::Donate() {
  if (!CanDonate) return;
  Server::DonateToMonument message;
  for (const Resources type : kGiven) {
    // The stock is read again and limits the amount once more. Resources with nothing to give stay
    // out of the message.
    PlayerAmountResources[type] = PlayerState::StockOf(type);
    const std::int64_t amount =
        std::min(*PlayerAmountResources[type], *DonateAmountResources[type]);
    if (amount > 0) message.resources.push_back({.type = type, .amount = amount});
  }
  // The stores are summed before sending, and a lower sum at the answer speaks for the gift having
  // arrived. The lambda uses no member of the form, which may be gone by then.
  const auto answered = [before = Stores()](int, int told) {
    const int status = WithResult(told, Stores() < before);
    if (IsHandled(status)) Close();
    RefusalMessage::ShowIfRefused(status);
  };
  GameServer4X::Send(message, Gift().UntilAnswered({kNoOwner, answered}));
  // Must follow the filling of the message, since it clears the amounts that were read for it.
  ResetDonationAmount();
}

void DonateMonumentView::InitiateUpgrade() { MonumentView::RequestUpgrade(&Close); }

void MonumentDonationsView::OnEnable() {
  Loading = true;
  // Listens before asking, so that the records cannot arrive unheard.
  Listen(MonumentState::_onDonationRecordsUpdate,
         &MonumentDonationsView::OnDonationRecordsResponse);
  Request();
}

void MonumentDonationsView::OnDisable() { DonationsList = std::vector<Ref<DonationRecord>>(); }

void MonumentDonationsView::Request() {
  GameServer4X::Send(
      Server::RequestMonumentDonationRecords(),
      IfCutOff({this, &MonumentDonationsView::Request}, {this, [this](int, int status) {
                                                           // Only a refusal ends the loading here; otherwise
                                                           // OnDonationRecordsResponse does so when the records
                                                           // come.
                                                           if (IsRefused(status)) Loading = false;
                                                         }}));
}

void MonumentDonationsView::OnDonationRecordsResponse() {
  Loading = false;
  DonationsList = MonumentState::Instance->DonationRecords;
}
