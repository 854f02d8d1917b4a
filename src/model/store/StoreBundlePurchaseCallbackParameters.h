#pragma once

#include "enums/Resources.h"
#include "model/store/StoreBundleDefinition.h"
#include "protocol/Store.h"

/// For the page that shows what a purchase brings, such as s_overlay_card_draw_animation. It opens
/// before the result is known, which GameServer4X::_onStoreBundlePurchaseResultReceived tells.
struct StoreBundlePurchaseCallbackParameters {
  Ref<StoreBundleDefinition> Bundle;
  Server::RequestStoreBundlePurchase PurchaseRequest;

  Resources CurrencySpent() const {
    const auto& spent = PurchaseRequest.spendResources;
    return spent.empty() ? Resources() : spent.front().type;
  }
  /// Every purchase is one of its own.
  bool operator==(const StoreBundlePurchaseCallbackParameters&) const { return false; }
};
