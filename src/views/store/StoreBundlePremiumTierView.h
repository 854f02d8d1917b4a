#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "model/store/StoreBundleDefinition.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

/// One quantity in which a pack of cards is sold, on a BundleDetailsDialog.
class StoreBundlePremiumTierView : public NetworkItemView<ItemView<Ref<StoreBundlePremiumTier>>> {
 public:
  Bindable<int> DrawQuantity;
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
  void ShowDiscount(const StoreBundlePremiumTier& tier);
};
