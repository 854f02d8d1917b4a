#pragma once

#include <optional>

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/objects/SceneEvent.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/Rarities.h"
#include "enums/ResourceClasses.h"
#include "enums/StoreBundleItemTypes.h"
#include "enums/StoreBundles.h"
#include "enums/Strings.h"
#include "model/cards/Card.h"
#include "model/store/StoreBundleDefinition.h"
#include "model/store/StoreBundlePurchaseCallbackParameters.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

class StoreBundlePurchaseCallbackParameterComponent;
class StoreBundlesPage;
struct SkuDetails;
namespace Server {
struct CardBundlePreview;
}

/// What the player is about to buy.
struct StoreBundleOrder {
  Ref<StoreBundleDefinition> Bundle;
  int Quantity = 1;
  std::optional<ResourceAmount> Cost;  // of one; none for what is paid with money
  PurchaseTypes Type{};
  bool CostIsForAll = false;

  /// All that so many of the bundle hold.
  std::vector<ResourceAmount> Contents() const;
};

/// An offer of the store, wherever there is one: what it gives and costs, and the buttons that buy
/// it, use it or show its details. A purchase goes its way whatever becomes of the view.
class StoreBundleView : public NetworkItemView<ItemView<Ref<StoreBundleDefinition>>> {
 public:
  bool loadCardPreviews = false;  ///< also asks which cards a pack may hold
  bool interstitial = false;      ///< on a pop-up: its details lead to no other bundles

  Bindable<StoreBundles> StoreBundleType;
  Bindable<StoreBundleItemTypes> StoreBundleSubType;
  Bindable<bool> IsPromoted, IsRedirect, InCarousel;
  Bindable<bool> IsCardBundle, IsGoldBundle, IsBuff, IsResourceBundle;  // by what it gives first
  Bindable<bool> HasSubtitle, HasDeal;

  // What it costs: in its first currency, or in the second one, which is the first where there is
  // no other; before the discount; and as many as the player can pay for, up to the limit.
  Bindable<ResourceAmount> ResourceCost, SecondaryResourceCost;
  Bindable<ResourceAmount> OriginalResourceCost, OriginalSecondaryResourceCost;
  Bindable<ResourceAmount> ResourceMultiCost, SecondaryMultiResourceCost;
  Bindable<ResourceAmount> OriginalResourceMultiCost, OriginalSecondaryMultiResourceCost;
  Bindable<ResourceAmount> SecondaryMaxResourceCost;
  Bindable<int> MultiPurchaseQuantity, SecondaryMultiPurchaseQuantity;
  Bindable<int> SecondaryMultiPurchaseQuantityCurrentlyAffordable;
  Bindable<bool> HasSecondaryCost, PrimaryCostIsGold;
  Bindable<int> DiscountPercent, SecondaryDiscountPercent, MultiDiscountPercent;
  Bindable<bool> HasDiscount, HasSecondaryDiscount, HasMultiDiscount;

  /// For a single buy button: the second currency where the player lacks the first.
  Bindable<ResourceAmount> PurchaseCost, OriginalPurchaseCost;
  Bindable<int> PurchaseDiscountPercent;
  Bindable<bool> HasPurchaseDiscount, CanAffordPrimaryCost;

  // Sold for money: the platform's price, as it is written there.
  Bindable<bool> IAPEnabled, HasHardCurrency;
  Bindable<std::string> HardCurrencyString;

  /// The offer that sells it in bulk.
  Bindable<StoreBundles> BulkBundleId;
  Bindable<ResourceAmount> BulkBundleResourceCost, OriginalBulkBundleResourceCost;
  Bindable<int> BulkBundleDiscountPercent;
  Bindable<bool> HasBulkBundleDiscount;

  // What it gives.
  Bindable<std::vector<ResourceAmount>> ResourceContents, ResourceContentsSansGold;
  Bindable<bool> ContainsCards, ContainsResources, ContainsNonGoldResources;
  Bindable<int> TotalBundleQuantity;
  Bindable<bool> HasQuantity;  ///< it gives several of one thing
  Bindable<int> PrimaryGoldReward, SecondaryGoldReward;
  Bindable<bool> HasPrimaryGoldReward, HasSecondaryGoldReward;
  Bindable<TimeSpan> BuffDuration;

  /// The item that the bundle amounts to, if there is one.
  Bindable<Ref<ResourceDefinition>> InventoryEquivalent;
  Bindable<ResourceClasses> InventoryEquivalentResourceClass;
  Bindable<int> NumberEquivalentOwned;
  Bindable<bool> Usable;
  Bindable<bool> BuyingOrUsing;  ///< one is being used

  // The cards that a pack may hold.
  Bindable<std::vector<Ref<Card>>> CardPreviews;
  DictionaryWithNew<Rarities, Bindable<std::vector<Ref<Card>>>> CardPreviewsByRarity;
  Bindable<bool> LoadingCards;
  Bindable<bool> IsDrawPack, IsPremiumDrawPack, IsPremiumDrawPackCooldown;
  Bindable<DateTime> PremiumPackEndTime, PremiumPackCooldownEndTime;

  Bindable<int> PurchaseLimit;
  Bindable<DateTime> EndTime;
  Bindable<bool> HasEndTime;
  Bindable<bool> StoreBundleValid;          ///< it can be bought now
  Bindable<bool> AnyTransactionInProgress;  ///< buy buttons wait meanwhile
  Bindable<bool> IsForSale;                 ///< it can be bought now, and paid for
  Bindable<std::string> UnavailableText;    ///< else why not

  /// The server has given what was bought here.
  SceneEvent<> OnTransactionSuccess;
  /// Whatever came of it.
  Callback<void(bool success)> OnEndTransactionCallback;

  void Refresh() override;
  static int Compare(const StoreBundleView& a, const StoreBundleView& b);

  // Buttons. Those for the second currency take the first where there is no other.
  void Purchase();
  void PurchaseSecondary();
  void PurchaseMultiple();
  void PurchaseMultipleSecondary();
  void PurchaseBulkBundle();
  /// What the main button shows.
  void PurchaseAtShownCost();
  /// `button` names the page that shows what it brings; without one, a component of the view does.
  void PurchaseConfirmed(StoreBundleOrder order,
                         Handle<StoreBundlePurchaseCallbackParameterComponent> button = {});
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
  static int GetMaxPurchaseLimit();
  /// How many the player can pay for.
  static int GetMaxPurchaseAmount(const ResourceAmount& cost);
  /// The server's own figure counts where there is one.
  static int GetDiscountPercent(const ResourceAmount& discounted, const ResourceAmount& original,
                                int percent);

 protected:
  void OnEnable() override;

  /// Only what depends on the player's stock.
  virtual void RefreshStock();
  /// Items that are to be used as soon as they are bought.
  virtual std::vector<ResourceAmount> ItemsToUse(const StoreBundleOrder&) const { return {}; }
  static TimeSpan DurationOf(const StoreBundleItem& line);

 private:
  void ShowCosts(const StoreBundleDefinition& bundle);
  void ShowBulkOffer(const StoreBundleDefinition& bundle);
  void ShowTexts(const StoreBundleDefinition& bundle);
  void ShowNameOfItem(const StoreBundleDefinition& bundle);
  void ShowContents(const StoreBundleDefinition& bundle);
  void ShowTimes(const StoreBundleDefinition& bundle);
  void ShowCardPreviews();
  void UpdateCardPreviews(const std::vector<Ref<Card>>& cards);
  void ShowProduct();
  void ReCheckBundleState();

  void OnSkuDetailsUpdated(const SkuDetails& details);
  void OnCardPreviewUpdated(const Server::CardBundlePreview& preview);
  void OnTransaction();

  std::string GetPurchaseName(const StoreBundleOrder& order) const;
  bool ShouldShowPurchaseResultDialog() const;
  void ShowDetails(bool afterCurrentDialog);
  void OnPurchased(const Ref<StoreBundleDefinition>& item, bool success);
};

/// Offers of the store, but for those whose items are not defined.
class StoreBundleListView : public DynamicListView<StoreBundleView> {
 public:
  Handle<StoreBundlesPage> parentMenu;  ///< hears how purchases end

 protected:
  bool IncludeItem(const Ref<StoreBundleDefinition>& bundle) override;
  void ProcessView(StoreBundleView& view, int index) override;
};
