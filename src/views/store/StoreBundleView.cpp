#include "views/store/StoreBundleView.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/native/SkuDetails.h"
#include "engine/language/Format.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreManager.h"
#include "model/store/StorePurchase.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/scrolling/Carousel.h"
#include "views/store/ItemUse.h"
#include "views/store/StoreBundlesPage.h"

MEMBERS(StoreBundleView, loadCardPreviews, interstitial, StoreBundleType, StoreBundleSubType,
        IsPromoted, IsRedirect, InCarousel, IsCardBundle, IsGoldBundle, IsBuff, IsResourceBundle,
        HasSubtitle, HasDeal, ResourceCost, SecondaryResourceCost, OriginalResourceCost,
        OriginalSecondaryResourceCost, ResourceMultiCost, SecondaryMultiResourceCost,
        OriginalResourceMultiCost, OriginalSecondaryMultiResourceCost, SecondaryMaxResourceCost,
        MultiPurchaseQuantity, SecondaryMultiPurchaseQuantity,
        SecondaryMultiPurchaseQuantityCurrentlyAffordable, HasSecondaryCost, PrimaryCostIsGold,
        DiscountPercent, SecondaryDiscountPercent, MultiDiscountPercent, HasDiscount,
        HasSecondaryDiscount, HasMultiDiscount, PurchaseCost, OriginalPurchaseCost,
        PurchaseDiscountPercent, HasPurchaseDiscount, CanAffordPrimaryCost, IAPEnabled,
        HasHardCurrency, HardCurrencyString, BulkBundleId, BulkBundleResourceCost,
        OriginalBulkBundleResourceCost, BulkBundleDiscountPercent, HasBulkBundleDiscount,
        ResourceContents, ResourceContentsSansGold, ContainsCards, ContainsResources,
        ContainsNonGoldResources, TotalBundleQuantity, HasQuantity, PrimaryGoldReward,
        SecondaryGoldReward, HasPrimaryGoldReward, HasSecondaryGoldReward, BuffDuration,
        InventoryEquivalent, InventoryEquivalentResourceClass, NumberEquivalentOwned, Usable,
        BuyingOrUsing, CardPreviews, CardPreviewsByRarity, LoadingCards, IsDrawPack,
        IsPremiumDrawPack, IsPremiumDrawPackCooldown, PremiumPackEndTime,
        PremiumPackCooldownEndTime, PurchaseLimit, EndTime, HasEndTime, StoreBundleValid,
        AnyTransactionInProgress, UnavailableText, IsForSale, OnTransactionSuccess, Purchase,
        PurchaseSecondary, PurchaseMultiple, PurchaseMultipleSecondary, PurchaseBulkBundle,
        PurchaseAtShownCost, UsePack, ShowFullCardLineup, ShowFullCardDetails,
        ShowPremiumHelpDialog, ShowDetailsAfterCurrentDialog, ShowDetailsDialog)
MEMBERS(StoreBundleListView, parentMenu)

namespace {

struct Price {
  ResourceAmount now, before;
};

/// In one of the currencies in which the bundle is sold; 0 gold where there is none.
Price PriceOf(const StoreBundleDefinition& bundle, std::size_t currency) {
  if (currency >= bundle.ResourceCost.size())
    return {ResourceAmount::Gold(0), ResourceAmount::Gold(0)};
  const ResourceAmount& full = bundle.ResourceCost[currency];
  const bool isReduced = currency < bundle.DiscountCost.size();
  return {isReduced ? bundle.DiscountCost[currency] : full, full};
}

}  // namespace

void StoreBundleView::OnEnable() {
  Listen(StoreManager::onSkuDetailsUpdated, &StoreBundleView::OnSkuDetailsUpdated);
  Listen(StoreManager::onServiceStateUpdated, [this](PurchaseServiceStates) { ShowProduct(); });
  Listen(StoreBundleState::_onUpdateStoreBundles, &StoreBundleView::ReCheckBundleState);
  Listen(PlayerState::_onUpdatePlayerResources, [this] {
    if (Item()) RefreshStock();
  });
  Listen(StorePurchase::_onBeginTransaction, &StoreBundleView::OnTransaction);
  Listen(StorePurchase::_onEndTransaction, [this](bool) { OnTransaction(); });
  if (loadCardPreviews) {
    Listen(CardInventoryState::_onUpdateCardBundlePreview, &StoreBundleView::OnCardPreviewUpdated);
  }
  NetworkItemView::OnEnable();
}

void StoreBundleView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return ReCheckBundleState();
  const StoreBundleDefinition& bundle = *Item();
  StoreBundleType = bundle.storeBundleId;
  StoreBundleSubType = bundle.storeBundleSubType;
  IsPromoted = bundle.isPromoted;
  IsRedirect = bundle.IsRedirect();
  IsCardBundle = bundle.IsOfType(StoreBundleItemTypes::DrawPack);
  IsGoldBundle = bundle.IsOfType(StoreBundleItemTypes::Gold);
  IsBuff = bundle.IsOfType(StoreBundleItemTypes::Buff);
  IsResourceBundle = bundle.IsOfType(StoreBundleItemTypes::Resource);
  InCarousel = bool(Object().GetInParents<Carousel>());
  PurchaseLimit = bundle.purchaseLimit;
  InventoryEquivalent = GameDefinitions::Resources[bundle.inventoryEquivalent];
  ShowCosts(bundle);
  ShowTexts(bundle);
  ShowBulkOffer(bundle);
  ShowNameOfItem(bundle);
  ShowContents(bundle);
  ShowTimes(bundle);
  if (loadCardPreviews) ShowCardPreviews();
  ShowProduct();
}

// What it costs.

void StoreBundleView::ShowCosts(const StoreBundleDefinition& bundle) {
  HasSecondaryCost = bundle.ResourceCost.size() > 1;
  const Price first = PriceOf(bundle, 0);
  const Price second = HasSecondaryCost ? PriceOf(bundle, 1) : first;
  ResourceCost = first.now;
  OriginalResourceCost = first.before;
  SecondaryResourceCost = second.now;
  OriginalSecondaryResourceCost = second.before;
  PrimaryCostIsGold = !bundle.ResourceCost.empty() && first.now.Type == Resources::Gold;
  DiscountPercent = GetDiscountPercent(first.now, first.before, bundle.discountPercent);
  SecondaryDiscountPercent =
      GetDiscountPercent(second.now, second.before, bundle.secondaryDiscountPercent);
  HasDiscount = DiscountPercent >= 1;
  HasSecondaryDiscount = SecondaryDiscountPercent >= 1;
}

void StoreBundleView::RefreshStock() {
  const bool hasCosts = !Item()->ResourceCost.empty();
  const int limit = GetMaxPurchaseLimit();
  MultiPurchaseQuantity = hasCosts ? std::min(limit, GetMaxPurchaseAmount(ResourceCost)) : 0;
  SecondaryMultiPurchaseQuantity = hasCosts ? limit : 0;
  SecondaryMultiPurchaseQuantityCurrentlyAffordable =
      hasCosts ? std::min(limit, GetMaxPurchaseAmount(SecondaryResourceCost)) : 0;
  ResourceMultiCost = *ResourceCost * MultiPurchaseQuantity;
  OriginalResourceMultiCost = *OriginalResourceCost * MultiPurchaseQuantity;
  const int second = HasSecondaryCost ? SecondaryMultiPurchaseQuantity : MultiPurchaseQuantity;
  SecondaryMultiResourceCost = *SecondaryResourceCost * second;
  OriginalSecondaryMultiResourceCost = *OriginalSecondaryResourceCost * second;
  SecondaryMaxResourceCost = *SecondaryResourceCost * limit;
  MultiDiscountPercent = GetDiscountPercent(ResourceMultiCost, OriginalResourceMultiCost, 0);
  HasMultiDiscount = MultiDiscountPercent >= 1;

  CanAffordPrimaryCost =
      HasHardCurrency || PlayerState::StockOf(ResourceCost->Type) >= ResourceCost->Amount;
  const bool takesSecond = !CanAffordPrimaryCost && HasSecondaryCost;
  PurchaseCost = takesSecond ? SecondaryResourceCost : ResourceCost;
  OriginalPurchaseCost = takesSecond ? OriginalSecondaryResourceCost : OriginalResourceCost;
  PurchaseDiscountPercent = HasHardCurrency ? Item()->discountPercent
                            : takesSecond   ? *SecondaryDiscountPercent
                                            : *DiscountPercent;
  HasPurchaseDiscount = PurchaseDiscountPercent >= 1;

  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  NumberEquivalentOwned = item ? PlayerState::StockOf(item->type) : 0;
  Usable = NumberEquivalentOwned >= 1 && ItemUse::IsConsumable(item->type);
  ReCheckBundleState();
}

int StoreBundleView::GetMaxPurchaseLimit() {
  return GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxMultiPurchaseQuantity);
}

int StoreBundleView::GetMaxPurchaseAmount(const ResourceAmount& cost) {
  if (cost.Amount <= 0) return GetMaxPurchaseLimit();
  return PlayerState::StockOf(cost.Type) / cost.Amount;
}

int StoreBundleView::GetDiscountPercent(const ResourceAmount& discounted,
                                        const ResourceAmount& original, int percent) {
  if (discounted.Amount == original.Amount) return 0;
  if (percent != 0 || original.Amount == 0) return percent;
  return RoundToInt((float(original.Amount) - float(discounted.Amount)) * 100 /
                    float(original.Amount));
}

void StoreBundleView::ShowBulkOffer(const StoreBundleDefinition& bundle) {
  BulkBundleId = bundle.bulkBundleId;
  const Ref<StoreBundleDefinition> known =
      StoreBundleState::Instance->StoreBundles[bundle.bulkBundleId];
  const Ref<StoreBundleDefinition> bulk = known && !known->ResourceCost.empty() ? known : nullptr;
  const Price price =
      bulk ? PriceOf(*bulk, 0) : Price{ResourceAmount::Gold(0), ResourceAmount::Gold(0)};
  BulkBundleResourceCost = price.now;
  OriginalBulkBundleResourceCost = price.before;
  BulkBundleDiscountPercent = GetDiscountPercent(price.now, price.before, 0);
  HasBulkBundleDiscount = BulkBundleDiscountPercent >= 1;
  if (bulk) PopulateLabels(bulk->Labels);
  PopulateImages(bundle.Images, bulk ? bulk->Images : ImageMap());
}

// What can be bought now.

void StoreBundleView::OnSkuDetailsUpdated(const SkuDetails& details) {
  if (Item() && details.ProductId == Item()->productId) ShowProduct();
}

void StoreBundleView::ShowProduct() {
  if (!Item()) return;
  const Handle<StoreManager> manager = StoreManager::Instance;
  const SkuDetails* product = manager ? manager->GetSkuDetails(Item()->productId) : nullptr;
  IAPEnabled = HasHardCurrency = bool(product);
  HardCurrencyString = product ? product->PriceString : "";
  RefreshStock();
  OnTransaction();
}

void StoreBundleView::OnTransaction() {
  if (!IAPEnabled) {
    AnyTransactionInProgress = StorePurchase::Instance && StorePurchase::Instance->InProgress();
    return;
  }
  const StoreManager& manager = *StoreManager::Instance;
  const SkuDetails* product = Item() ? manager.GetSkuDetails(Item()->productId) : nullptr;
  AnyTransactionInProgress = !product || product->ProductState != ProductState::ProductInfoDone ||
                             manager.ServiceState() != PurchaseServiceStates::Available;
}

Strings StoreBundleView::WhyUnavailable(const StoreBundleDefinition& bundle) {
  const Ref<StoreBundleDefinition> known =
      StoreBundleState::Instance->StoreBundles[bundle.storeBundleId];
  if (!StoreBundleState::PurchasableStoreBundleValid(known)) return Strings::STORE_OFFER_OVER;
  if (!bundle.IsSoldForMoney() || !bundle.ResourceCost.empty()) return Strings::NONE;
  const StoreManager& manager = *StoreManager::Instance;
  const bool isOpen = manager.GetSkuDetails(bundle.productId) &&
                      manager.ServiceState() != PurchaseServiceStates::ServiceUnavailable;
  return isOpen ? Strings::NONE : Strings::STORE_CLOSED;
}

void StoreBundleView::ReCheckBundleState() {
  const Strings reason = Item() ? WhyUnavailable(*Item()) : Strings::STORE_OFFER_OVER;
  StoreBundleValid = reason != Strings::STORE_OFFER_OVER;
  IsForSale = reason == Strings::NONE;
  UnavailableText = reason == Strings::NONE ? "" : StringTable::GetString(reason);
}

// What it gives.

void StoreBundleView::ShowTexts(const StoreBundleDefinition& bundle) {
  BindingUtils::ClearValues(Labels);
  PopulateLabels(bundle.Labels);
}

/// What saves time, or makes the player a VIP for some, is named by how much.
void StoreBundleView::ShowNameOfItem(const StoreBundleDefinition& bundle) {
  HasSubtitle = !Labels[LabelTypes::SubDescription]->empty();
  HasDeal = !Labels[LabelTypes::RequestText]->empty();
  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  if (!item || !bundle.Labels.ContainsKey(LabelTypes::Name)) return;
  const std::vector<ResourceAmount> contents = ResourceEffectDefinition::Unbox(item->type, 1);
  if (contents.empty()) return;
  const ResourceAmount& content = contents.front();
  const bool isPercent = item->behaviour == ResourceClasses::ProductionSpeedUpPercent;
  const bool isXp = item->behaviour == ResourceClasses::VipXp;
  if (!isXp && content.Type != Resources::Duration) return;
  const std::string amount =
      isXp || isPercent ? ToText(content.Amount)
                        : TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(content.Amount));
  const Strings name =
      isPercent ? Strings::PRODUCTION_SPEEDUP_PERCENT : bundle.Labels[LabelTypes::Name];
  Labels[LabelTypes::Name] = Format(StringTable::GetString(name), amount);
}

void StoreBundleView::ShowContents(const StoreBundleDefinition& bundle) {
  std::vector<ResourceAmount> contents, sansGold;
  std::vector<int> gold;
  bool hasCards = false;
  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  if (item) {
    const std::vector<ResourceAmount> inside = ResourceEffectDefinition::Unbox(item->type, 1);
    const bool isOpened = item->behaviour == ResourceClasses::Pack && !inside.empty();
    contents = {isOpened ? ResourceAmount(inside.front().Type, inside.front().Amount)
                         : ResourceAmount(item->type, 1)};
  } else {
    for (const StoreBundleItem& line : bundle.Content) {
      if (!line.ResourceDefinition) {
        hasCards = true;
        continue;
      }
      contents.emplace_back(line.ResourceDefinition->type, line.Quantity);
      const bool isGold = line.ItemType == StoreBundleItemTypes::Gold;
      isGold ? gold.push_back(line.Quantity) : sansGold.push_back(contents.back());
    }
  }
  int total = 0;
  for (const ResourceAmount& one : contents) total += one.Amount;
  TotalBundleQuantity = total;
  HasQuantity = contents.size() == 1 && total > 1;
  ContainsCards = hasCards;
  ContainsResources = !contents.empty();
  ContainsNonGoldResources = !sansGold.empty();
  HasPrimaryGoldReward = !gold.empty();
  HasSecondaryGoldReward = gold.size() > 1;
  PrimaryGoldReward = gold.empty() ? 0 : gold[0];
  SecondaryGoldReward = gold.size() > 1 ? gold[1] : 0;
  ResourceContents = std::move(contents);
  ResourceContentsSansGold = std::move(sansGold);
  InventoryEquivalentResourceClass = item ? item->behaviour : ResourceClasses();
  BuffDuration = IsBuff ? DurationOf(bundle.Content.front()) : TimeSpan();
}

TimeSpan StoreBundleView::DurationOf(const StoreBundleItem& line) {
  if (!line.ResourceDefinition) return {};
  return ResourceEffectDefinition::TimeOf(line.ResourceDefinition->type, line.Quantity);
}

void StoreBundleView::ShowTimes(const StoreBundleDefinition& bundle) {
  IsDrawPack = IsPremiumDrawPack = bundle.isPremiumDrawPack;
  IsPremiumDrawPackCooldown = bundle.IsPremiumDrawPackCooldown();
  PremiumPackEndTime = TimeUtils::FromUnixTime(bundle.premiumEndTime);
  PremiumPackCooldownEndTime = bundle.EndTime();
  const bool isOnSale = IsPremiumDrawPack && !IsPremiumDrawPackCooldown;
  EndTime = isOnSale ? *PremiumPackEndTime : bundle.EndTime();
  HasEndTime = isOnSale || bundle.HasEndTime();
}

void StoreBundleView::ShowCardPreviews() {
  const auto& known = CardInventoryState::Instance->CardBundlePreviews;
  const StoreBundles bundle = Item()->storeBundleId;
  LoadingCards = !known.ContainsKey(bundle);
  UpdateCardPreviews(known[bundle]);
  if (LoadingCards) CardInventoryState::Instance->RequestCardPreviews(bundle);
}

void StoreBundleView::OnCardPreviewUpdated(const Server::CardBundlePreview& preview) {
  if (!Item() || preview.storeBundleId != Item()->storeBundleId) return;
  LoadingCards = false;
  UpdateCardPreviews(CardInventoryState::Instance->CardBundlePreviews[preview.storeBundleId]);
}

void StoreBundleView::UpdateCardPreviews(const std::vector<Ref<Card>>& cards) {
  CardPreviews.SetListValue(cards);
  std::map<Rarities, std::vector<Ref<Card>>> byRarity;
  for (const Ref<Card>& card : cards) byRarity[card->CardRarity].push_back(card);
  for (auto& [rarity, cell] : CardPreviewsByRarity) cell = byRarity[rarity];
  for (auto& [rarity, list] : byRarity) CardPreviewsByRarity[rarity] = list;
}

// Lists.

int StoreBundleView::Compare(const StoreBundleView& a, const StoreBundleView& b) {
  if (!a.Item() || !b.Item()) return int(bool(b.Item())) - int(bool(a.Item()));
  return StoreBundleDefinition::Compare(*a.Item(), *b.Item());
}

bool StoreBundleView::ValidateStoreBundle(const StoreBundleDefinition& bundle) {
  if (bundle.inventoryEquivalent == Resources()) return true;
  const Ref<ResourceDefinition> item = GameDefinitions::Resources[bundle.inventoryEquivalent];
  if (!item) {
    VNOutput::LogError(Format("Bundle {0} failed validation due to missing equivalent resource.",
                              bundle.storeBundleId));
    return false;
  }
  const bool needsEffects = ItemUse::IsConsumable(item->type) ||
                            item->behaviour == ResourceClasses::ProductionSpeedUp ||
                            item->behaviour == ResourceClasses::ProductionSpeedUpPercent;
  if (!needsEffects || GameDefinitions::ResourceEffects[item->type]) return true;
  VNOutput::LogError(
      Format("Bundle {0} failed validation due to missing resouceEffects for "
             "equivalent consumable resource ({1}).",
             bundle.storeBundleId, item->type));
  return false;
}

bool StoreBundleListView::IncludeItem(const Ref<StoreBundleDefinition>& bundle) {
  return bundle && StoreBundleView::ValidateStoreBundle(*bundle);
}

void StoreBundleListView::ProcessView(StoreBundleView& view, int) {
  if (!parentMenu) return;
  view.OnEndTransactionCallback = {parentMenu.get(), &StoreBundlesPage::TransactionEnded};
}
