/*
 * Sorts resources and bundles into the tabs of the item store. Wood, Stone, Iron and Mana have
 * their own tabs; other resources are placed by their class, and what the store mappings exclude
 * gets None. IsListedIn narrows this to bundles that the item store shows, using the same choice
 * of tab.
 */
#include "model/store/ItemStorePageParameters.h"

#include <optional>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/values/EnumInfo.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreMappings.h"

ENUM_MEMBERS(ItemStoreTabs, Wood, Stone, Iron, Mana, Speedups, Chests, Items, None)

namespace {

std::optional<ItemStoreTabs> OwnTabOf(Resources type) {
  switch (type) {
    case Resources::Wood:
      return ItemStoreTabs::Wood;
    case Resources::Stone:
      return ItemStoreTabs::Stone;
    case Resources::Iron:
      return ItemStoreTabs::Iron;
    case Resources::Mana:
      return ItemStoreTabs::Mana;
    default:
      return {};
  }
}

ItemStoreTabs TabForClass(ResourceClasses type) {
  // Tested first, so a class among the speedups goes there whatever it is.
  if (StoreMappings::Has(StoreMappings::SpeedupResourceClasses, type)) {
    return ItemStoreTabs::Speedups;
  }
  return type == ResourceClasses::LootPack ? ItemStoreTabs::Chests : ItemStoreTabs::Items;
}

bool IsSoldElsewhere(const ResourceDefinition* item) {
  // A missing definition counts as not excluded, so a bundle without an inventory equivalent can
  // still get a tab.
  return item &&
         StoreMappings::Has(StoreMappings::ResourceClassesItemStoreIgnores, item->behaviour);
}

}  // namespace

ItemStoreTabs ItemStorePageParameters::TabForResource(Resources type) {
  // Comes before the lookup, so these four have their tab even without a definition.
  if (const auto own = OwnTabOf(type)) return *own;
  const Ref<ResourceDefinition> resource = GameDefinitions::Resources[type];
  if (!resource || IsSoldElsewhere(resource.get())) return ItemStoreTabs::None;
  return TabForClass(resource->behaviour);
}

ItemStoreTabs ItemStorePageParameters::TabForBundle(const StoreBundleDefinition& bundle,
                                                    bool allowRedirects) {
  // Whether it can be bought is judged by the entry that the state holds under this id, the
  // remaining tests by the bundle passed in.
  const Ref<StoreBundleDefinition> known =
      StoreBundleState::Instance->StoreBundles[bundle.storeBundleId];
  if (!StoreBundleState::PurchasableStoreBundleValid(known) ||
      (bundle.IsRedirect() && !allowRedirects) || bundle.IsOfType(StoreBundleItemTypes::Buff) ||
      IsSoldElsewhere(GameDefinitions::Resources[bundle.inventoryEquivalent].get())) {
    return ItemStoreTabs::None;
  }
  const bool isOneResource =
      bundle.Content.size() == 1 && bundle.Content.front().ResourceDefinition;
  // Several contents, or a single one that is a monster or a draw, go to Items.
  if (!isOneResource) return ItemStoreTabs::Items;
  const ResourceDefinition& resource = *bundle.Content.front().ResourceDefinition;
  // A bundle of Wood alone lands in Wood; a lone speedup has no tab of its own and is placed by
  // its class.
  return OwnTabOf(resource.type).value_or(TabForClass(resource.behaviour));
}

bool ItemStorePageParameters::IsListedIn(ItemStoreTabs tab, const StoreBundleDefinition& bundle) {
  // Looks at the first content only. Without this test, monsters and draws could turn up in Items.
  const bool isItem = bundle.IsOfType(StoreBundleItemTypes::Resource) ||
                      bundle.IsOfType(StoreBundleItemTypes::Buff);
  return isItem && TabForBundle(bundle, false) == tab;
}
