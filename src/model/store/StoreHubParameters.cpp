/*
 * Finds the page of the store hub and the tab of the item store that belong to a bundle, judging
 * the page by the bundle's first content and then by its kind.
 */
#include "model/store/StoreHubParameters.h"

#include "definitions/ResourceDefinitions.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/store/StoreBundleDefinition.h"
#include "model/store/StoreMappings.h"

StoreHubParameters StoreHubParameters::ForBundle(const StoreBundleDefinition& bundle) {
  return {PageForBundle(bundle), ItemStorePageParameters::TabForBundle(bundle, true)};
}

StoreHubPages StoreHubParameters::PageForBundle(const StoreBundleDefinition& bundle) {
  const ResourceDefinition* first =
      bundle.Content.empty() ? nullptr : bundle.Content.front().ResourceDefinition.get();
  // This test goes first, so an ignored class gives None even for a draw pack. A bundle without
  // content goes on to the tests below.
  if (first &&
      StoreMappings::Has(StoreMappings::ResourceClassesStoreHubIgnores, first->behaviour)) {
    return StoreHubPages::None;
  }
  if (bundle.IsOfType(StoreBundleItemTypes::DrawPack)) return StoreHubPages::MonsterStore;
  if (bundle.IsResourceClassBundle(ResourceClasses::StatBuff)) return StoreHubPages::Boosts;
  if (bundle.IsResourceClassBundle(ResourceClasses::Premium)) return StoreHubPages::GoldStore;
  return StoreHubPages::Items;
}
