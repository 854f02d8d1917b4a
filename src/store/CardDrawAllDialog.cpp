/*
 * Asks the server for the draw chances of a pack and lists them by tier. OnShow keeps the
 * parameters, empties the list and sends the request; OnCardBundleChancesReceived builds and sorts
 * the tiers and chooses the first. Selecting a view sets CardDrawTier, and ShowChosen moves the
 * highlight to it. While the dialog is open, CheckBundleState closes it once the pack can no
 * longer be bought.
 */
#include "store/CardDrawAllDialog.h"

#include <algorithm>

#include "engine/language/StableSort.h"
#include "enums/LabelTypes.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "net/GameServer4X.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(CardDrawAllDialog, content, listView, BundleName, CardTierChances, CardDrawTier)

namespace {

Ref<CardDrawTier> TierOf(const Server::CardBundleChances& told, std::size_t index) {
  const Server::CardDrawChancesHeader& header = told.headers[index];
  std::vector<CardChance> chances;
  for (const Server::CardDrawChances& card : told.cardChances) {
    // A card may have fewer chances than there are headers; a missing one counts as 0, and the
    // card is left out of this tier.
    const int chance = index < card.chances.size() ? card.chances[index] : 0;
    if (chance >= 1) {
      // Told in ten-thousandths: 250 becomes 0.025.
      chances.push_back({Monster::InPack(card.cardId, card.newCard), float(chance) / 10000});
    }
  }
  return New<CardDrawTier>(header.goldDraw, header.stringId, header.stringParam, std::move(chances),
                           header.resource);
}

}  // namespace

void CardDrawAllDialog::OnEnable() {
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles, &CardDrawAllDialog::CheckBundleState);
  Listen(GameServer4X::_onCardBundleChances, &CardDrawAllDialog::OnCardBundleChancesReceived);
  ListenWhileOpen(CardDrawTierView::_onCardDrawTierViewSelected,
                  [this](CardDrawTierView& view) { CardDrawTier = view.Item(); });
  Listen(CardDrawTier, &CardDrawAllDialog::ShowChosen);
  // Refreshed views have to be given their highlight again, though the choice is the same.
  Listen(listView->FinishedRefreshHandlers, &CardDrawAllDialog::ShowChosen);
}

void CardDrawAllDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<CardDrawAllDialogParameters>();
  if (!shown || !shown->Bundle) {
    return DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  }
  // Kept before CheckBundleState, which reads the pack from here, as does the handler of the
  // answer.
  parameters_ = parameters;
  CheckBundleState();
  const StoreBundleDefinition& pack = *shown->Bundle;
  BundleName = StringTable::GetString(pack.Labels[LabelTypes::Name]);
  // The tiers of a pack shown earlier would otherwise stand until the answer comes.
  CardTierChances = std::vector<Ref<::CardDrawTier>>();
  CardDrawTier = nullptr;
  content->Ask({this, [id = pack.storeBundleId](const AckHandler& answered) {
                  GameServer4X::Send(Server::RequestCardBundleChances{.storeBundleId = id},
                                     answered);
                }});
}

void CardDrawAllDialog::OnReturn(const GuiPageParameters&) { CheckBundleState(); }

void CardDrawAllDialog::CheckBundleState() {
  const auto* shown = parameters_.As<CardDrawAllDialogParameters>();
  if (!shown) return;
  // Looked up anew by ID, as the definition in the parameters may be older than the state.
  const Ref<StoreBundleDefinition> known =
      StoreBundleState::Instance->StoreBundles[shown->Bundle->storeBundleId];
  if (StoreBundleState::PurchasableStoreBundleValid(known)) return;
  DialogSystem::CloseCurrentPage(ParentPage().Identifier());
}

void CardDrawAllDialog::OnCardBundleChancesReceived(const Server::CardBundleChances& chances) {
  const auto* shown = parameters_.As<CardDrawAllDialogParameters>();
  // An answer for another pack may come late and is dropped.
  if (!shown || chances.storeBundleId != shown->Bundle->storeBundleId) return;
  std::vector<Ref<::CardDrawTier>> tiers;
  for (std::size_t i = 0; i < chances.headers.size(); ++i) tiers.push_back(TierOf(chances, i));
  // Tiers that compare equal stay in the server's order.
  StableSort(tiers, [](const auto& a, const auto& b) { return a->CompareTo(b.get()); });
  CardTierChances = tiers;
  CardDrawTier = tiers.empty() ? nullptr : tiers.front();
}

void CardDrawAllDialog::ShowChosen() {
  for (CardDrawTierView& view : listView->Views()) {
    if (view.highlight) view.highlight->SetActive(view.Item() == *CardDrawTier);
  }
}
