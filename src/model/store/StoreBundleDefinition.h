#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "net/NetworkItem.h"
#include "protocol/StoreDefinitions.h"

struct MonsterDefinition;
struct ResourceDefinition;
enum class LootCategories : std::int32_t;
enum class ResourceClasses : std::int32_t;

/// One thing that a bundle gives: a resource or item, a monster, or else cards to draw.
struct StoreBundleItem {
  StoreBundleItem(std::int32_t contentId, std::int32_t quantity);

  StoreBundleItemTypes ItemType;
  Ref<::MonsterDefinition> MonsterDefinition;
  Ref<::ResourceDefinition> ResourceDefinition;
  std::int32_t Quantity;
};

/// One quantity in which a draw pack is sold.
class StoreBundlePremiumTier : public NetworkItem,
                               public Definition<Server::StoreBundlePremiumTier> {
 public:
  StoreBundlePremiumTier(const Server::StoreBundlePremiumTier& record,
                         const Server::StoreBundleDefinition& parent);

  ::StoreBundles ParentBundleId;
  std::string ParentSourceEventId;
  std::vector<StoreBundleItem> Content;

  void Refresh(const Server::StoreBundlePremiumTier& record);
  /// In its currency, after the discount.
  std::int32_t GetCost() const;
  bool CanAfford() const;

  /// What is paid with tickets comes first, and then the larger draw.
  static int Compare(const StoreBundlePremiumTier& a, const StoreBundlePremiumTier& b);
  bool operator==(const StoreBundlePremiumTier& other) const;
};

/// An offer of the store. It stays the same object while the server changes it; several events can
/// offer the same bundle.
class StoreBundleDefinition : public NetworkItem, public Definition<Server::StoreBundleDefinition> {
 public:
  explicit StoreBundleDefinition(const Server::StoreBundleDefinition& record);

  std::vector<ResourceAmount> ResourceCost;  // each is a way to pay
  std::vector<ResourceAmount> DiscountCost;
  std::vector<StoreBundleItem> Content;
  std::vector<ResourceAmount> Loot;
  std::vector<Ref<StoreBundlePremiumTier>> Tiers;  // of a draw pack

  /// Short updates leave out what the bundle amounts to, and who may buy it.
  void Refresh(const Server::StoreBundleDefinition& record);

  bool IsRedirect() const;
  bool HasEndTime() const { return endTime != 0; }
  DateTime EndTime() const;
  bool IsSoldForMoney() const { return !productId.empty(); }
  /// The share of the price that is left.
  float CostModifier() const { return float(100 - discountPercent) / 100; }
  /// 0 where it can't be paid so.
  std::int32_t GetCost(Resources currency) const;
  bool IsOfType(StoreBundleItemTypes type) const;
  /// Of nothing else.
  bool IsResourceBundle(Resources type) const;
  bool IsResourceClassBundle(ResourceClasses type) const;
  /// A premium pack sells for gold for a while only, and then for tickets.
  bool IsPremiumDrawPackCooldown() const;
  float SortingCost() const;

  /// The place in lists. Two bundles without one each go before the other.
  static int Compare(const StoreBundleDefinition& a, const StoreBundleDefinition& b);
  /// The same offer of the same event.
  bool operator==(const StoreBundleDefinition& other) const;

 private:
  void RefreshTiers();
  const ::ResourceDefinition* OnlyResource() const;
};
