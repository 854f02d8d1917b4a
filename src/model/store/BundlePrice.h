#pragma once

#include <cstdint>
#include <vector>

enum class Resources : std::int32_t;
enum class StoreBundles : std::int32_t;

/// What supplies a resource: a bundle, or else an item that is sold by itself.
struct ResourceSource {
  StoreBundles BundleId{};
  Resources ItemId{};
  std::int32_t Amount = 0;  // of the resource in one of them
};

/// What resources cost that are sold in bundles only.
struct BundlePrice {
  /// An error for what no bundle gives.
  static int Of(Resources type, float amount);

  struct Purchase {
    ResourceSource source;
    int count;
  };
  /// The bundles and items to buy for so much: the largest until the rest is smaller, then the
  /// smallest that covers it.
  static std::vector<Purchase> Split(Resources type, float amount);
};
