/*
 * Sells the player a full set of research contributions for gold. Refresh sets the price when the
 * page opens, and again on each change of resources or orders, and closes the page once he has
 * contributions. ResetContributions hands the price to SpendGate along with the purchase itself as
 * a callback.
 */
#include "alliance/research/ResetContributionsPage.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Resources.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ResetContributionsPage, ResetCost, CanBuy, ResetContributions)

namespace {

int MostContributions() {
  const auto contributions = GameDefinitions::Resources[Resources::ResearchContributions];
  // Without a definition both the price and the quantity come to 0.
  return contributions ? contributions->MaxAmount() : 0;
}

PlayerOrder MoreGifts() {
  // The fixed text gives all purchases of contributions one key, so a second waits for the first.
  return PlayerOrder::Of<Server::RequestResourcePurchase>("gifts for research");
}

void Close() {
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_reset_research_contributions);
}

}  // namespace

void ResetContributionsPage::OnEnable() {
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &ResetContributionsPage::Refresh);
  ListenWhileOpen(PlayerOrder::Changed, &ResetContributionsPage::Refresh);
}

void ResetContributionsPage::Refresh() {
  const auto contributions = GameDefinitions::Resources[Resources::ResearchContributions];
  const float price = contributions ? contributions->premiumCostMultiplier : 0;
  // A full set is priced: with a multiplier of 2.5 and at most 20 contributions it costs 50 gold.
  ResetCost = ResourceAmount::Gold(RoundToInt(price * float(MostContributions())));
  CanBuy = !MoreGifts().IsOpen();
  if (PlayerState::StockOf(Resources::ResearchContributions) > 0) Close();
}

void ResetContributionsPage::ResetContributions() {
  // Captures nothing of the page, so it can run after that is gone. For the same reason it asks
  // the order itself and not CanBuy.
  const auto buy = [] {
    if (MoreGifts().IsOpen()) return;
    GameServer4X::Send(
        Server::RequestResourcePurchase{.resourceType = Resources::ResearchContributions,
                                        .quantity = MostContributions()},
        MoreGifts().UntilAnswered(RefusalMessage::Unless(
            {kNoOwner,
             [] { return PlayerState::StockOf(Resources::ResearchContributions) > 0; }})));
    // The page closes without waiting for the answer; a refusal is shown later, without it.
    Close();
  };
  SpendGate::CanAffordOrPromptForGold(
      {ResetCost}, StringTable::GetString(Strings::RESET_RESEARCH_CONTRIBUTIONS), {kNoOwner, buy});
}
