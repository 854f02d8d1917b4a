#pragma once

#include <cstdint>

#include "engine/values/Ref.h"

class Entity;
class StoreBundleDefinition;
enum class Resources : std::int32_t;

/// The tabs of the item store, in their order. What has no place there is in None.
enum class ItemStoreTabs { Wood, Stone, Iron, Mana, Speedups, Chests, Items, None };

/// For s_dialog_general_store.
struct ItemStorePageParameters {
  ItemStoreTabs Tab = ItemStoreTabs::Wood;
  Ref<Entity> Pending;  // what the player lacks something for; none if he just looks
  bool operator==(const ItemStorePageParameters&) const = default;

  static ItemStoreTabs TabForResource(Resources type);
  /// None for what can't be bought now. What only leads elsewhere has a tab if that is wished.
  static ItemStoreTabs TabForBundle(const StoreBundleDefinition& bundle, bool allowRedirects);
  /// Gold and cards, for example, are on none of its tabs.
  static bool IsListedIn(ItemStoreTabs tab, const StoreBundleDefinition& bundle);
};
