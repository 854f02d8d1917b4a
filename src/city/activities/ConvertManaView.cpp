/*
 * Lets the player choose a share of each resource and turns the sum into mana. Each
 * ResourceToConvert keeps its amount within the stock; the view listens to these amounts, works
 * out the mana they yield and sends them in one request. While that order is open, nothing more
 * can be converted.
 */
#include "city/activities/ConvertManaView.h"

#include <algorithm>

#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Slider.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceTradingHelpDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceRates.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Resources.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ResourceToConvert, resource, Chosen, Owned, Choose)
MEMBERS(ConvertManaView, ManaOutput, MyEfficiencyPercent, CanConvert, RefreshingManaOutput, Convert,
        ShowConversionHelp)

namespace {

// Made without an ID, so there is one such order for the player. Refresh and Convert must both use
// it, or CanConvert would miss the request that was sent.
PlayerOrder Conversion() { return PlayerOrder::Of<Server::ConvertToMana>(); }

}  // namespace

void ResourceToConvert::Choose(float part) {
  // The part is rounded to three decimals and kept between 0 and 1, so no more than the stock can
  // be chosen: 0.5004 becomes 0.5, which of 1000 owned gives 500.
  const double rounded = std::clamp(RoundAwayFromZero(double(part), 3), 0.0, 1.0);
  Chosen = ToInt<std::int64_t>(rounded * double(Owned.Value()));
}

void ResourceToConvert::OnEnable() {
  Chosen = 0;
  Listen(PlayerState::_onUpdatePlayerResources, &ResourceToConvert::Refresh);
  Refresh();
  // The slider goes back to 0 to agree with Chosen, which may still hold its value from the last
  // time the page was open.
  if (const Handle<Slider> slider = Object().GetInChildren<Slider>()) slider->value = 0;
}

void ResourceToConvert::Refresh() {
  Owned = PlayerState::StockOf(resource);
  // The stock may have shrunk since the choice: with 800 chosen and 500 left, 500 stay chosen.
  Chosen = std::min(*Chosen, *Owned);
}

void ConvertManaView::OnEnable() {
  BuildingPage::OnEnable();
  resources_ = Object().GetAllInChildren<ResourceToConvert>();
  for (const auto& resource : resources_) Listen(resource->Chosen, &ConvertManaView::Refresh);
  ListenWhileOpen(PlayerOrder::Changed, &ConvertManaView::Refresh);
}

void ConvertManaView::Refresh() {
  std::int64_t given = 0;
  for (const auto& resource : resources_) given += resource->Chosen;
  // The amounts are added up first and converted as one sum, whichever resources they come from.
  ManaOutput = Building.Value() ? ResourceRates::ConvertResourcesToMana(given) : 0;
  // The rate is a fraction: 0.25 is shown as 25.
  MyEfficiencyPercent = RoundToInt(ResourceRates::ManaConversionRate() * 100);
  RefreshingManaOutput = Conversion().IsOpen();
  CanConvert = ManaOutput > 0 && !RefreshingManaOutput;
}

void ConvertManaView::Convert() {
  if (!CanConvert) return;
  Server::ConvertToMana request;
  for (const auto& resource : resources_) {
    // Resources left at zero are not sent.
    if (resource->Chosen > 0) {
      request.resources.push_back({.type = resource->resource, .amount = resource->Chosen});
    }
  }
  const auto owned = [this] {
    std::int64_t all = 0;
    for (const auto& one : resources_) all += PlayerState::StockOf(one->resource);
    return all;
  };
  // `before` is counted here, ahead of sending, and owned() again when the answer comes. A smaller
  // stock then tells WithResult that the resources were taken.
  const auto answered = [this, owned, before = owned()](int, int told) {
    const int status = WithResult(told, owned() < before);
    const bool isOpen = MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_mana_convert;
    // The player may have gone to another page meanwhile, and must not be moved away from that
    // one.
    if (IsHandled(status) && isOpen) MenuSystem::MoveToPreviousPage();
    RefusalMessage::ShowIfRefused(status);
  };
  GameServer4X::Send(request, Conversion().UntilAnswered({this, answered}));
}

void ConvertManaView::ShowConversionHelp() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_alliance_trading_help,
       AllianceTradingHelpDialogParameters{.Alliance = PlayerState::me->Alliance(),
                                           .Role = AllianceMemberLevels::AlchemyMaster}});
}
