#pragma once

#include <span>
#include <string>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Callback.h"

/// For s_dialog_purchase_confirm.
struct PurchaseConfirmationDialogParameters {
  ::ResourceAmount ResourceAmount;  // what the player may regret to spend
  std::string PurchaseName;         // what he gets for it
  ::Callback<void()> Callback;
  /// Every question is one of its own.
  bool operator==(const PurchaseConfirmationDialogParameters&) const { return false; }
};

/// For s_dialog_cannot_afford.
struct GoldFlowDialogParameters {
  std::vector<ResourceAmount> Costs;
  Callback<void()> CancelCallback;
  bool operator==(const GoldFlowDialogParameters&) const { return false; }
};

/// What every paid action goes through before its request is sent.
struct SpendGate {
  static bool CanAfford(std::span<const ResourceAmount> costs);
  static std::vector<ResourceAmount> MissingOf(std::span<const ResourceAmount> costs);
  /// Acts if the player has what it costs; where that is gold or tickets, he is asked first.
  /// Otherwise he is shown the way to the gold store, and may start anew when he comes back.
  static void CanAffordOrPromptForGold(const std::vector<ResourceAmount>& costs,
                                       const std::string& purchaseName, Callback<void()> onSuccess,
                                       Callback<void()> onCancel = {});
};
