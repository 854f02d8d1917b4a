/*
 * Sorts the purchasable offers of one kind into promoted and other ones, and carries the outcome
 * of a purchase back to whoever opened the page. Opening, returning and store updates all lead to
 * Refresh, which rebuilds both lists and then rereads the service state.
 */
#include "views/store/StoreBundlesPage.h"

#include <utility>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreManager.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

MEMBERS(StoreBundlesPage, bundleType, Bundles, PromotedBundles, StoreIsUnavailable,
        StorePurchaseInProgress, OnCloseManually, TransactionEnded)

void StoreBundlesPage::OnEnable() {
  BaseHookRuns<StoreBundlesPage, "OnEnable">();
  ListenWhileOpen(StoreManager::onServiceStateUpdated, &StoreBundlesPage::OnServiceStateUpdated);
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles, &StoreBundlesPage::Refresh);
  // It may stand in a tab, and hears nothing while another one is open.
  if (ParentPage().IsOpen()) Refresh();
}

// A page opened without StorePageParameters drops the callback of an earlier opening, so that no
// former caller hears of this one.
void StoreBundlesPage::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<StorePageParameters>();
  transactionEnded_ = given ? given->OnEndPurchase : Callback<void(bool)>();
  Refresh();
}

bool StoreBundlesPage::IsMatchingBundle(const StoreBundleDefinition& bundle) const {
  return !bundle.IsRedirect() && bundle.IsOfType(bundleType);
}

void StoreBundlesPage::Refresh() {
  std::vector<Ref<StoreBundleDefinition>> others, promoted;
  for (const auto& bundle : StoreBundleState::Instance->PurchasableStoreBundles()) {
    if (IsMatchingBundle(*bundle)) (bundle->isPromoted ? promoted : others).push_back(bundle);
  }
  Bundles = std::move(others);
  PromotedBundles = std::move(promoted);
  OnServiceStateUpdated(StoreManager::Instance->ServiceState());
}

// On pages of other kinds both flags keep their values.
void StoreBundlesPage::OnServiceStateUpdated(PurchaseServiceStates state) {
  if (bundleType != StoreBundleItemTypes::Gold) return;
  StoreIsUnavailable = state == PurchaseServiceStates::ServiceUnavailable;
  StorePurchaseInProgress = state == PurchaseServiceStates::PurchaseInProgress;
}

// The page is closed before the callback runs, so whatever that opens is not closed in its place.
void StoreBundlesPage::OnCloseManually() {
  DialogSystem::CloseCurrentPage();
  TransactionEnded(false);
}

void StoreBundlesPage::TransactionEnded(bool success) {
  // The member is emptied before the call, so a callback that opens the page again can leave a new
  // one here.
  std::exchange(transactionEnded_, {})(success);
}
