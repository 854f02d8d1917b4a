#pragma once

#include <optional>

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/objects/SceneEvent.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/ResourceClasses.h"
#include "enums/StoreBundles.h"
#include "enums/Strings.h"
#include "model/cards/Card.h"
#include "model/store/StoreBundleDefinition.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

class StoreBundlesPage;
struct SkuDetails;
namespace Server {
struct CardBundlePreview;
}

/// One way to buy something: how many, and for what.
struct StoreBundleOrder {
  Ref<StoreBundleDefinition> Bundle;
  int Quantity = 1;
  std::optional<ResourceAmount> Cost;  // of one; none for what is paid with money
  int CostBefore = 0;                  // of one, before a discount; 0 without any
  bool CostIsForAll = false;
  std::string MoneyPrice;  // as the platform writes it, which may come later than the offer

  /// For all of them.
  ResourceAmount Total() const { return CostIsForAll ? *Cost : *Cost * Quantity; }
  /// All that so many of the bundle hold.
  std::vector<ResourceAmount> Contents() const;
  bool operator==(const StoreBundleOrder&) const = default;
};

/// So many monsters of a kind that are certainly in an offer.
struct OfferedMonsters {
  Ref<::Card> Card;
  int Count = 0;
  bool operator==(const OfferedMonsters&) const = default;
};

/// An offer of the store, wherever there is one: what it gives and costs, and the buttons that buy
/// it, use it or show its details. A purchase goes its way whatever becomes of the view.
class StoreBundleView : public NetworkItemView<ItemView<Ref<StoreBundleDefinition>>> {
 public:
  bool loadCardPreviews = false;  ///< also asks which cards a pack may hold
  bool interstitial = false;      ///< on a pop-up: its details lead to no other bundles

  Bindable<bool> IsPromoted, IsRedirect, IsCardBundle;
  Bindable<bool> HasSubtitle, HasDeal;

  // What it costs in its first currency; 0 gold where there is none.
  Bindable<ResourceAmount> ResourceCost;
  Bindable<ResourceAmount> LeastCost;  ///< of a pack: the cheapest draw for that currency
  /// For a single buy button: the second currency where the player lacks the first.
  Bindable<ResourceAmount> PurchaseCost, OriginalPurchaseCost;
  Bindable<int> PurchaseDiscountPercent;
  Bindable<bool> HasPurchaseDiscount;
  /// All ways to buy it: one or several, in each of its currencies, in bulk, or for money.
  Bindable<std::vector<StoreBundleOrder>> Orders;

  // Sold for money: the platform's price, as it is written there.
  Bindable<bool> HasHardCurrency;
  Bindable<std::string> HardCurrencyString;

  // What it gives.
  Bindable<std::vector<ResourceAmount>> ResourceContents;
  Bindable<std::vector<ResourceAmount>> MixedContents;  ///< where that is more than one thing
  Bindable<std::vector<ResourceAmount>> Loot;           ///< that may be in it
  Bindable<std::vector<OfferedMonsters>> Monsters;
  Bindable<int> TotalBundleQuantity;
  Bindable<bool> HasQuantity;  ///< it gives several of one thing

  /// The item that the bundle amounts to, if there is one.
  Bindable<Ref<ResourceDefinition>> InventoryEquivalent;
  Bindable<int> NumberEquivalentOwned;
  Bindable<bool> Usable;
  Bindable<bool> BuyingOrUsing;  ///< one is being used

  // The cards that a pack may hold.
  Bindable<std::vector<Ref<Card>>> CardPreviews;
  Bindable<bool> LoadingCards;
  Bindable<bool> IsPremiumDrawPack;
  Bindable<bool> IsPremiumDrawPackCooldown;  ///< not for gold, until EndTime

  Bindable<int> PurchaseLimit;
  Bindable<DateTime> EndTime;
  Bindable<bool> HasEndTime;
  Bindable<bool> AnyTransactionInProgress;  ///< buy buttons wait meanwhile
  Bindable<bool> IsForSale;                 ///< it can be bought now, and paid for
  Bindable<std::string> UnavailableText;    ///< else why not

  /// The server has given what was bought here.
  SceneEvent<> OnTransactionSuccess;
  /// Whatever came of it.
  Callback<void(bool success)> OnEndTransactionCallback;

  void Refresh() override;
  static int Compare(const StoreBundleView& a, const StoreBundleView& b);

  // Buttons.
  void Purchase();
  /// What the main button shows.
  void PurchaseAtShownCost();
  void PurchaseConfirmed(const StoreBundleOrder& order);
  /// Uses the item that the bundle amounts to, and asks how many if there are several.
  void UsePack();
  void ShowDetailsDialog();
  void ShowDetailsAfterCurrentDialog();
  void ShowFullCardLineup();
  void ShowFullCardDetails();
  void ShowPremiumHelpDialog();

  static void ShowDetailsOf(StoreBundles bundle);
  /// Its items are defined. What the server sells in error is logged, and lists leave it out.
  static bool ValidateStoreBundle(const StoreBundleDefinition& bundle);
  /// NONE for what can be bought now.
  static Strings WhyUnavailable(const StoreBundleDefinition& bundle);
  /// The server's own figure counts where there is one.
  static int GetDiscountPercent(const ResourceAmount& discounted, const ResourceAmount& original,
                                int percent);

 protected:
  void OnEnable() override;

  /// Only what depends on the player's stock.
  virtual void RefreshStock();
  static TimeSpan DurationOf(const StoreBundleItem& line);

 private:
  std::vector<StoreBundleOrder> WaysToBuy() const;
  void ShowBulkOffer(const StoreBundleDefinition& bundle);
  void ShowTexts(const StoreBundleDefinition& bundle);
  void ShowName(const StoreBundleDefinition& bundle);
  void ShowContents(const StoreBundleDefinition& bundle);
  void ShowTimes(const StoreBundleDefinition& bundle);
  void ShowCardPreviews();
  void ShowProduct();
  void ShowUsing();
  void ReCheckBundleState();

  void OnSkuDetailsUpdated(const SkuDetails& details);
  void OnCardPreviewUpdated(const Server::CardBundlePreview& preview);
  void OnTransaction();

  std::string GetPurchaseName(const StoreBundleOrder& order) const;
  /// Buffs begin as soon as they are bought, unless another one stands in their way.
  std::vector<ResourceAmount> ItemsToUse(const StoreBundleOrder& order) const;
  void ShowDetails(bool afterCurrentDialog);
  void OnPurchased(const Ref<StoreBundleDefinition>& item, bool success);
};

class OfferedMonstersView : public ItemView<OfferedMonsters> {
 public:
  Bindable<Ref<::Card>> Card;
  Bindable<int> Count;

  void Refresh() override;
};

/// One of the ways to buy the offer of the StoreBundleView above it.
class StoreBundleOrderView : public ItemView<StoreBundleOrder> {
 public:
  Bindable<std::string> Name;
  Bindable<ResourceAmount> Cost, CostBefore;
  Bindable<bool> HasDiscount, IsForMoney;
  Bindable<bool> IsMain;  ///< the first of them
  Bindable<std::string> HardCurrencyString;

  void Refresh() override;
  void Purchase();
};

/// Offers of the store, but for those whose items are not defined.
class StoreBundleListView : public DynamicListView<StoreBundleView> {
 public:
  Handle<StoreBundlesPage> parentMenu;  ///< hears how purchases end

 protected:
  bool IncludeItem(const Ref<StoreBundleDefinition>& bundle) override;
  void ProcessView(StoreBundleView& view, int index) override;
};
