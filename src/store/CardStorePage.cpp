/*
 * Fills a store page with the purchasable bundles that hold one kind of item. The current tab
 * picks the kind, and StoreFilter keeps it for ShowBundles, which runs on showing, on a change of
 * tab and when the store's bundles change.
 */
#include "store/CardStorePage.h"

#include <algorithm>

#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "model/store/OpenStore.h"
#include "model/store/StoreBundleState.h"
#include "ui/widgets/SubPages.h"

MEMBERS(CardStorePage, tabs, scrollView, StoreFilter, Bundles)

namespace {

// Indexed by the tab's number, so the order must match the tabs of the page.
constexpr StoreBundleItemTypes kTabs[] = {
    StoreBundleItemTypes::DrawPack, StoreBundleItemTypes::Gold, StoreBundleItemTypes::Resource};

}  // namespace

void CardStorePage::OnEnable() {
  Listen(tabs->Current, &CardStorePage::ShowTab);
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles, &CardStorePage::ShowBundles);
}

void CardStorePage::OnShow(const GuiPageParameters& parameters) {
  if (const auto* given = parameters.As<CardStorePageParameters>()) {
    const auto* tab = std::ranges::find(kTabs, given->DefaultFilter);
    // A filter that is not among the tabs leaves the current one.
    if (tab != std::end(kTabs)) tabs->Show(int(tab - kTabs));
  }
  ShowBundles();
}

void CardStorePage::ShowTab() {
  const StoreBundleItemTypes tab = kTabs[*tabs->Current];
  // Compared before StoreFilter is overwritten, so that the same tab keeps its scroll position.
  const bool isOther = tab != StoreFilter;
  StoreFilter = tab;
  ShowBundles();
  if (isOther) scrollView->ResetScroll();
}

void CardStorePage::ShowBundles() {
  std::vector<Ref<StoreBundleDefinition>> bundles =
      StoreBundleState::Instance->PurchasableStoreBundles();
  std::erase_if(bundles, [this](const auto& bundle) {
    return std::ranges::count(bundle->Content, *StoreFilter, &StoreBundleItem::ItemType) == 0;
  });
  // Bundles of equal cost keep the order in which the state gave them.
  StableSort(bundles, [](const auto& a, const auto& b) -> bool {
    return a->SortingCost() < b->SortingCost();
  });
  Bundles = std::move(bundles);
}
