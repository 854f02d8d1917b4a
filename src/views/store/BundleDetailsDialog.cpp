/*
 * Keeps a page on one pack of cards up to date and lets the player step through the packs on sale.
 * Show puts a pack on the page, and Check then runs each second and whenever the store or the
 * player's resources change. Check either closes the page or works out the quantities and
 * neighbours afresh. The pack held in parameters_ and the cooldown noted in coolsDown_ are what it
 * compares against, so both must be set before it runs.
 */
#include "views/store/BundleDetailsDialog.h"

#include <algorithm>

#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "views/cards/CardDetailDialog.h"
#include "views/cards/CardLists.h"
#include "views/store/StoreBundleView.h"

MEMBERS(BundleDetailsDialog, bundleView, cardPageView, HasNeighbours, Tiers, NextBundle, PrevBundle)
MEMBERS(BundleHelpDialog, bundleView)

namespace {

/// In the order of the store, promoted ones first.
std::vector<Ref<StoreBundleDefinition>> PacksOnSale() {
  std::vector<Ref<StoreBundleDefinition>> packs =
      StoreBundleState::Instance->PurchasableStoreBundles();
  std::erase_if(packs, [](const auto& one) { return !one->isDrawPack || one->IsRedirect(); });
  StableSort(packs, [](const auto& a, const auto& b) {
    // A negative result puts a first. Packs that are equal in this go by the usual comparison.
    if (a->isPromoted != b->isPromoted) return a->isPromoted ? -1 : 1;
    return StoreBundleDefinition::Compare(*a, *b);
  });
  return packs;
}

}  // namespace

// Goes through the tiers once, taking those that are shown in any case and noting two more
// candidates among those not for gold. Say a pack that isn't premium has undiscounted tiers of 1,
// 5 and 10 cards for another resource, and the player can afford 5 but not 10: best moves from 1
// to 5, single stays at 1, and both are added at the end.
std::vector<Ref<StoreBundlePremiumTier>> BundleDetailsDialog::TiersOf(
    const StoreBundleDefinition& pack) {
  std::vector<Ref<StoreBundlePremiumTier>> shown;
  Ref<StoreBundlePremiumTier> best, single;  // of those that don't cost gold
  for (const Ref<StoreBundlePremiumTier>& tier : pack.Tiers) {
    const bool isForGold = tier->resource == Resources::Gold;
    const bool isShown = pack.isPremiumDrawPack ? !isForGold || !pack.IsPremiumDrawPackCooldown()
                                                : isForGold || tier->discountActive;
    if (isShown) shown.push_back(tier);
    if (isForGold) continue;
    if (!single && tier->drawQuantity == 1) single = tier;
    const bool isCandidate = tier->discountActive ? !best : tier->CanAfford();
    if (isCandidate && (!best || best->drawQuantity < tier->drawQuantity)) best = tier;
  }
  for (const auto& tier : {best, single}) {
    // Either may be null, both may be the same tier, and a discounted one may be in the list
    // already. The count keeps a tier from being added twice.
    if (tier && std::ranges::count(shown, tier) == 0) shown.push_back(tier);
  }
  StableSort(shown,
             [](const auto& a, const auto& b) { return StoreBundlePremiumTier::Compare(*a, *b); });
  return shown;
}

/// The player may step to other cards while the page is hidden behind their details.
void BundleDetailsDialog::OnCreate() {
  CardDetailDialog::_onCloseCardDetailDialog += {this, [this](const Ref<Card>& card, bool) {
                                                   if (cardPageView) {
                                                     cardPageView->SetPageFromItem(card);
                                                   }
                                                 }};
}

void BundleDetailsDialog::OnEnable() {
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles, &BundleDetailsDialog::Check);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &BundleDetailsDialog::Check);
}

void BundleDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<BundleDetailsParameters>();
  if (!shown || !shown->Bundle) return;
  // Kept as a copy, since stepping replaces the pack in it and Check reads it long after this
  // call.
  parameters_ = parameters;
  Show(shown->Bundle);
  // Hiding the page stops all tasks, so each showing starts this one anew.
  StartTask(FollowTime());
}

void BundleDetailsDialog::Show(const Ref<StoreBundleDefinition>& pack) {
  parameters_.As<BundleDetailsParameters>()->Bundle = pack;
  // Noted for the pack now shown. Left at the value of the one before, it could make Check close
  // the page at once after a step.
  coolsDown_ = pack->IsPremiumDrawPackCooldown();
  bundleView->SetItem(pack);
  Check();
}

/// The other kind of pack has a page of its own.
void BundleDetailsDialog::Step(int by) {
  if (!HasNeighbours) return;
  // Adding the size first lets a step back from the first pack wrap around: with 3 packs, place 0
  // and a step of -1, the sum is 2, the last place.
  const Ref<StoreBundleDefinition> next =
      packs_.at((packs_.size() + std::size_t(shown_ + by)) % packs_.size());
  if (next->isPremiumDrawPack == bundleView->Item()->isPremiumDrawPack) return Show(next);
  DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  StoreBundleView::ShowDetailsOf(next->storeBundleId);
}

Task BundleDetailsDialog::FollowTime() {
  while (true) {
    co_await Seconds(1);
    Check();
  }
}

void BundleDetailsDialog::Check() {
  const auto* shown = parameters_.As<BundleDetailsParameters>();
  // The parameters are empty until a pack has been shown, and an event may come before that.
  if (!shown) return;
  const StoreBundleDefinition& pack = *shown->Bundle;
  const Ref<StoreBundleDefinition> known =
      StoreBundleState::Instance->StoreBundles[pack.storeBundleId];
  // Looked up again by its id, as the store may have dropped the pack while the page was open.
  if (!StoreBundleState::PurchasableStoreBundleValid(known) ||
      pack.IsPremiumDrawPackCooldown() != coolsDown_) {
    return DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  }
  // Worked out at each check, because what the player can afford changes with his stock.
  Tiers.SetListValue(TiersOf(pack));
  FindNeighbours();
}

void BundleDetailsDialog::FindNeighbours() {
  const auto* shown = parameters_.As<BundleDetailsParameters>();
  packs_ = shown->includeOtherBundles ? PacksOnSale() : std::vector{shown->Bundle};
  const auto place = std::ranges::find_if(
      packs_, [&](const auto& one) { return one->storeBundleId == shown->Bundle->storeBundleId; });
  HasNeighbours = packs_.size() > 1 && place != packs_.end();
  // When the pack isn't among those on sale, the old place stays, but Step doesn't use it as
  // HasNeighbours is false.
  if (place != packs_.end()) shown_ = int(place - packs_.begin());
}

void BundleHelpDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<BundleHelpDialogParameters>();
  if (shown && shown->Bundle) bundleView->SetItem(shown->Bundle);
}
