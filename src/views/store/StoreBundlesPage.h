#pragma once

#include "enums/PurchaseServiceStates.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"

/// All offers of one kind that the player can buy now. s_dialog_gold_store is one, which
/// StorePageParameters open.
class StoreBundlesPage : public GuiPageContent {
 public:
  StoreBundleItemTypes bundleType{};

  Bindable<std::vector<Ref<StoreBundleDefinition>>> Bundles, PromotedBundles;
  // Of pages that sell gold.
  Bindable<bool> StoreIsUnavailable, StorePurchaseInProgress;

  /// The close button: nothing was bought.
  void OnCloseManually();
  /// Tells whoever opened the page, once.
  void TransactionEnded(bool success);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { Refresh(); }
  virtual bool IsMatchingBundle(const StoreBundleDefinition& bundle) const;

 private:
  void Refresh();
  void OnServiceStateUpdated(PurchaseServiceStates state);

  Callback<void(bool success)> transactionEnded_;
};
