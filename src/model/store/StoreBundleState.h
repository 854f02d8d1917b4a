#pragma once

#include <deque>
#include <limits>
#include <set>

#include "model/ServerStateBase.h"
#include "model/store/BundlePrice.h"
#include "model/store/StoreBundleDefinition.h"
#include "protocol/Store.h"

enum class ResourceRestrictionTypes : std::int32_t;
namespace Server {
struct UpdateGameDefinitions;
struct UpdateStoreBundlePremiumTier;
}  // namespace Server

/// For s_dialog_gold_store and s_dialog_general_store.
struct StorePageParameters {
  StoreBundleItemTypes DefaultFilter{};
  Callback<void(bool success)> OnEndPurchase{};
  bool operator==(const StorePageParameters&) const = default;
};

/// For s_dialog_promo_contents.
struct StoreBundlePromotionDialogParameters {
  Ref<StoreBundleDefinition> StoreBundle;
  bool operator==(const StoreBundlePromotionDialogParameters&) const = default;
};

/// The offers of the store: those of the definitions, and those that the server has told of on its
/// own, which stay when new definitions lack them. They change at the end of a frame, and never
/// while a purchase waits for its result. One that ends counts as a change.
class StoreBundleState : public ServerStateBase<StoreBundleState> {
 public:
  using Bundles = DictionaryWithDefault<::StoreBundles, Ref<StoreBundleDefinition>>;
  /// All that the server has told of.
  Bundles StoreBundles;
  /// Those of them that the player can buy.
  Bundles PromotedBundles, DiscountedBundles;

  static Global<Event<>> _onUpdateStoreBundles;

  /// The player can buy it now. None can't be bought.
  static bool PurchasableStoreBundleValid(const Ref<StoreBundleDefinition>& bundle);
  static bool RestrictionSatisfied(ResourceRestrictionTypes restriction);
  std::vector<Ref<StoreBundleDefinition>> PurchasableStoreBundles() const;
  /// The first one that is paid with this; none without one.
  Ref<StoreBundleDefinition> PurchasableBundleByResource(Resources currency) const;
  /// The bundle that amounts to this item.
  Ref<StoreBundleDefinition> GetEquivalentBundle(Resources item) const;
  /// From the smallest to the largest; empty for what nothing supplies.
  const std::vector<ResourceSource>& GetSources(Resources type) const { return sources_[type]; }

  static void ShowGoldStore();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  static constexpr std::int64_t kNever = std::numeric_limits<std::int64_t>::max();

  void OnStoreBundles(const std::vector<Server::StoreBundleDefinition>& bundles);
  void OnNewDefinitions(const Server::UpdateGameDefinitions& definitions);
  void OnStoreBundlesUpdated(const Server::UpdateStoreBundles& update);
  void OnStoreBundlePremiumTierUpdated(const Server::UpdateStoreBundlePremiumTier& update);
  void Queue(Server::UpdateStoreBundles update);
  void ApplyNextUpdate();
  void Apply(const Server::UpdateStoreBundles& update);
  void QueueRefresh();
  void RefreshLists();
  bool FindNextEnd();
  bool RefreshLists(const Ref<StoreBundleDefinition>& bundle);
  void InitialiseResourceBundleLookup();
  void AddSource(ResourceSource source, Resources item);

  std::deque<Server::UpdateStoreBundles> updates_;  // that wait
  std::set<::StoreBundles> defined_, told_;         // by the definitions alone; on its own
  bool listsAreDue_ = false;
  std::int64_t nextEnd_ = kNever;  // of an offer, as the server counts time
  DictionaryWithDefault<Resources, std::vector<ResourceSource>> sources_;
};
