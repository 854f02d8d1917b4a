/*
 * Shows one tier of a premium pack: how many cards it draws, what that costs now, and what a
 * running discount does to the price. Refresh fills the bindings from the tier, and runs again
 * when the player's resources or the store's bundles change. Purchase does not pay by itself but
 * hands an order to the StoreBundleView of the enclosing BundleDetailsDialog. The pack is looked
 * up in StoreBundleState by the tier's parent id.
 */
#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleDefinition.h"
#include "model/store/StoreBundleState.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"
#include "ui/lists/ItemView.h"
#include "ui/pages/DialogSystem.h"
#include "views/store/BundleDetailsDialog.h"
#include "views/store/StoreBundleView.h"

namespace {

/// One quantity in which a pack of cards is sold, on a BundleDetailsDialog.
class StoreBundlePremiumTierView : public NetworkItemView<ItemView<Ref<StoreBundlePremiumTier>>> {
 public:
  Bindable<int> DrawQuantity;
  // For the whole tier and not for one card; Purchase marks the order so.
  Bindable<ResourceAmount> ResourceCost;
  Bindable<bool> IsGoldCost, HasEnoughResource;
  Bindable<bool> HasBonusResources;  ///< it gives more than cards

  // While there is a discount.
  Bindable<bool> HasCostBefore, HasNextCost, HasItemsLeft, HasTimer;
  Bindable<ResourceAmount> ResourceCostBefore;
  Bindable<ResourceAmount> ResourceCostNextDiscount;  // after those that are left
  Bindable<int> ItemsLeft;
  Bindable<DateTime> DiscountResetTime;

  void Refresh() override;
  void Purchase();
  void ShowBonusDialog();

 protected:
  void OnEnable() override;

 private:
  // Called by Refresh. It sets each binding of the discount, so nothing of an earlier tier stays
  // behind.
  void ShowDiscount(const StoreBundlePremiumTier& tier);
};

}  // namespace

MEMBERS(StoreBundlePremiumTierView, DrawQuantity, ResourceCost, IsGoldCost, HasEnoughResource,
        HasBonusResources, HasCostBefore, HasNextCost, HasItemsLeft, HasTimer, ResourceCostBefore,
        ResourceCostNextDiscount, ItemsLeft, DiscountResetTime, Purchase, ShowBonusDialog)
LIST(StoreBundlePremiumTierListView, StoreBundlePremiumTierView)

namespace {

// Can be null if the pack is not known; ShowDiscount and ShowBonusDialog test for it, and
// PurchaseConfirmed turns away an order without a bundle.
Ref<StoreBundleDefinition> PackOf(const StoreBundlePremiumTier& tier) {
  return StoreBundleState::Instance->StoreBundles[tier.ParentBundleId];
}

bool IsBonus(const StoreBundleItem& line) {
  return line.ItemType == StoreBundleItemTypes::Resource ||
         line.ItemType == StoreBundleItemTypes::Buff;
}

}  // namespace

void StoreBundlePremiumTierView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResources, &StoreBundlePremiumTierView::Refresh);
  Listen(StoreBundleState::_onUpdateStoreBundles, &StoreBundlePremiumTierView::Refresh);
}

void StoreBundlePremiumTierView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return;
  const StoreBundlePremiumTier& tier = *Item();
  // Views are filled anew with other tiers, so texts that this one lacks must not remain.
  BindingUtils::ClearValues(Labels);
  PopulateLabels(tier.Labels);
  PopulateImages(tier.Images);
  DrawQuantity = tier.drawQuantity;
  IsGoldCost = tier.resource == Resources::Gold;
  ResourceCost =
      ResourceAmount(tier.resource, tier.discountActive ? tier.discountCost : tier.resourceCost);
  // Compares with the cost just set, so it has to follow it: a discount from 1000 to 800 is enough
  // for a player with 900.
  HasEnoughResource = PlayerState::StockOf(tier.resource) >= ResourceCost->Amount;
  HasBonusResources = std::ranges::any_of(tier.Content, &IsBonus);
  ShowDiscount(tier);
}

void StoreBundlePremiumTierView::ShowDiscount(const StoreBundlePremiumTier& tier) {
  const Ref<StoreBundleDefinition> pack = PackOf(tier);
  // A discount that leaves the price as it was shows no struck price.
  HasCostBefore = tier.discountActive && tier.resourceCost != tier.discountCost;
  ResourceCostBefore = ResourceAmount(tier.resource, tier.resourceCost);
  HasNextCost = tier.discountActive && tier.discountCostNext > 0;
  ResourceCostNextDiscount = ResourceAmount(tier.resource, tier.discountCostNext);
  ItemsLeft = tier.discountItemsLeft;
  HasItemsLeft = tier.discountActive && tier.discountItemsLeft >= 1;
  // The countdown appears only if the discount resets before the pack itself ends. With a reset at
  // 500 and an end at 400 there is none.
  HasTimer = pack && tier.discountResetTime > 0 && tier.discountResetTime < pack->premiumEndTime;
  DiscountResetTime = TimeUtils::FromUnixTime(tier.discountResetTime);
}

void StoreBundlePremiumTierView::Purchase() {
  const Handle<BundleDetailsDialog> dialog = Object().GetInParents<BundleDetailsDialog>();
  if (!Item() || !dialog) return;
  // The cost already covers all the draws, so it must not be multiplied by the quantity: 10 draws
  // at 900 cost 900.
  dialog->bundleView->PurchaseConfirmed({.Bundle = PackOf(*Item()),
                                         .Quantity = DrawQuantity,
                                         .Cost = ResourceCost,
                                         .CostIsForAll = true});
}

/// As an offer that gives what comes with the cards.
void StoreBundlePremiumTierView::ShowBonusDialog() {
  const Ref<StoreBundleDefinition> pack = Item() ? PackOf(*Item()) : nullptr;
  if (!pack) return;
  // A new object is built from the server's part of the pack, so that the changes below do not
  // touch the shared definition.
  const auto bonus =
      New<StoreBundleDefinition>(static_cast<const Server::StoreBundleDefinition&>(*pack));
  bonus->Labels = Item()->Labels;
  bonus->Images = pack->Images;
  bonus->Content = Item()->Content;
  // StoreBundlePromotionDialog reads this as IsGift and therefore does not present it as a pack.
  bonus->unavailableForPurchase = true;  // by itself
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_promo_contents, StoreBundlePromotionDialogParameters{bonus}});
}
