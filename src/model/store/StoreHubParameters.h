#pragma once

#include "model/store/ItemStorePageParameters.h"

/// The parts of s_menu_store_hub.
enum class StoreHubPages { None = -1, SpecialOffers, MonsterStore, Items, Boosts, GoldStore };

/// For s_menu_store_hub.
struct StoreHubParameters {
  StoreHubPages storeHubPage = StoreHubPages::None;
  ItemStoreTabs itemStoreTab = ItemStoreTabs::None;
  bool operator==(const StoreHubParameters&) const = default;

  /// Where a bundle is found, or what it leads to.
  static StoreHubParameters ForBundle(const StoreBundleDefinition& bundle);
  static StoreHubPages PageForBundle(const StoreBundleDefinition& bundle);
};
