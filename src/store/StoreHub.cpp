/*
 * Gathers the featured bundles into one or two lists and leads the player to the wanted part of
 * the store. OnShow does both, while a change of the store's bundles only refreshes the lists. The
 * tab of the item store is passed on to ItemStorePage.
 */
#include "store/StoreHub.h"

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreHubParameters.h"
#include "store/ItemStorePage.h"
#include "ui/widgets/SubPages.h"

MEMBERS(StoreHub, storePages, itemStorePage, FeaturedBundles, OtherBundles, SplitFeaturedBundles,
        Empty)

void StoreHub::OnEnable() {
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles, &StoreHub::Refresh);
}

void StoreHub::OnShow(const GuiPageParameters& parameters) {
  Lead(parameters);
  Refresh();
}

void StoreHub::Lead(const GuiPageParameters& parameters) {
  const auto* wanted = parameters.As<StoreHubParameters>();
  if (!wanted) return;
  // None means no wish: the part or tab that is open stays. The two are independent of each other.
  if (wanted->storeHubPage != StoreHubPages::None) storePages->Show(wanted->storeHubPage);
  if (wanted->itemStoreTab != ItemStoreTabs::None) itemStorePage->SetTab(wanted->itemStoreTab);
}

void StoreHub::Refresh() {
  SplitFeaturedBundles = GameDefinitions::GlobalSettingAsBool(GlobalSettings::SplitFeaturedBundles);
  std::vector<Ref<StoreBundleDefinition>> featured, others;
  for (const auto& bundle : StoreBundleState::Instance->PurchasableStoreBundles()) {
    if (!bundle->isFeatured) continue;
    // With the split on, a featured pack goes to FeaturedBundles and featured gold to
    // OtherBundles; with it off, both go to the first.
    const bool isPack = bundle->IsOfType(StoreBundleItemTypes::DrawPack);
    (SplitFeaturedBundles && !isPack ? others : featured).push_back(bundle);
  }
  // Must come before the moves below, which give the vectors' contents away.
  Empty = featured.empty() && others.empty();
  FeaturedBundles = std::move(featured);
  OtherBundles = std::move(others);
}
