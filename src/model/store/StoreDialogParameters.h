#pragma once

#include <optional>

#include "definitions/ResourceAmount.h"
#include "engine/values/Callback.h"
#include "model/store/StoreBundleDefinition.h"

/// For s_dialog_store_purchase_results_page: what the player got.
struct StorePurchaseResultDialogParameters {
  std::vector<ResourceAmount> ResourcesGained;
  std::vector<std::string> CardIds;                // of cards that he got
  enum class From { Purchase, RealMoney, Items };  // items: used or thrown away
  From Source = From::Purchase;
  bool operator==(const StorePurchaseResultDialogParameters&) const = default;
};

/// For s_dialog_store_warn_capacity: some of what the player wants would be lost.
struct StoreWarnCapacityDialogParameters {
  Callback<void()> ConfirmPurchase;
  /// Every question is one of its own.
  bool operator==(const StoreWarnCapacityDialogParameters&) const { return false; }
};

/// For s_dialog_bundle_details and s_dialog_premium_bundle_details.
struct BundleDetailsParameters {
  Ref<StoreBundleDefinition> Bundle;  // goes with the player, who steps from one to the next
  bool includeOtherBundles = true;    // between which he can step
  bool operator==(const BundleDetailsParameters&) const = default;
};

/// For s_dialog_help_premium_bundles.
struct BundleHelpDialogParameters {
  Ref<StoreBundleDefinition> Bundle;
  bool operator==(const BundleHelpDialogParameters&) const = default;
};

/// For s_dialog_card_draw_all and s_dialog_card_gatcha_breakdown: the cards of a pack.
struct CardDrawAllDialogParameters {
  Ref<StoreBundleDefinition> Bundle;
  bool operator==(const CardDrawAllDialogParameters&) const = default;
};

/// For s_dialog_vip_rewards.
struct VipRewardsParameters {
  int NewLevel = 0, OldLevel = 0;
  bool operator==(const VipRewardsParameters&) const = default;
};
