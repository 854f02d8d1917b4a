/*
 * Presents one store offer and keeps its prices, contents, texts and availability up to date.
 * Refresh fills everything from the bundle and ends in ShowProduct, which finds out whether the
 * offer has a real-money price; RefreshStock and OnTransaction then build on that answer. Events
 * from the store, the player's stock and running orders repeat just the parts they affect. The
 * ways to buy become a list of StoreBundleOrder, whose button views send their order back to the
 * offer's PurchaseConfirmed. The list view drops bundles that fail validation.
 */
#include "views/store/StoreBundleView.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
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
#include "model/cards/Monster.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreManager.h"
#include "model/store/StorePurchase.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "views/store/BundleDetailsDialog.h"
#include "views/store/ItemUse.h"
#include "views/store/StoreBundlesPage.h"

MEMBERS(StoreBundleView, loadCardPreviews, interstitial, IsPromoted, IsRedirect, IsCardBundle,
        HasSubtitle, HasDeal, ResourceCost, LeastCost, PurchaseCost, OriginalPurchaseCost,
        PurchaseDiscountPercent, HasPurchaseDiscount, Orders, HasHardCurrency, HardCurrencyString,
        ResourceContents, MixedContents, Monsters, Loot, TotalBundleQuantity, HasQuantity,
        InventoryEquivalent, NumberEquivalentOwned, Usable, BuyingOrUsing, CardPreviews,
        LoadingCards, IsPremiumDrawPack, IsPremiumDrawPackCooldown, PurchaseLimit, EndTime,
        HasEndTime, AnyTransactionInProgress, UnavailableText, IsForSale, OnTransactionSuccess,
        Purchase, PurchaseAtShownCost, UsePack, ShowFullCardLineup, ShowFullCardDetails,
        ShowPremiumHelpDialog, ShowDetailsAfterCurrentDialog, ShowDetailsDialog)
MEMBERS(StoreBundleOrderView, Name, Cost, CostBefore, HasDiscount, IsForMoney, IsMain,
        HardCurrencyString, Purchase)
LIST(StoreBundleOrderListView, StoreBundleOrderView)
MEMBERS(StoreBundleListView, parentMenu)
MEMBERS(OfferedMonstersView, Card, Count)
LIST(OfferedMonstersListView, OfferedMonstersView)

namespace {

// Both are for one piece and in the same currency; they are equal without a discount.
struct Price {
  ResourceAmount now, before;
};

/// In one of the currencies in which the bundle is sold; 0 gold where there is none.
Price PriceOf(const StoreBundleDefinition& bundle, std::size_t currency) {
  if (currency >= bundle.ResourceCost.size())
    return {ResourceAmount::Gold(0), ResourceAmount::Gold(0)};
  const ResourceAmount& full = bundle.ResourceCost[currency];
  // The discounts match the costs by index and may be fewer. With two costs and one discount, the
  // second currency stays at its full price.
  const bool isReduced = currency < bundle.DiscountCost.size();
  return {isReduced ? bundle.DiscountCost[currency] : full, full};
}

/// Of the quantities that the pack's page offers now, in the currency of its price if there is one
/// for that; else the price itself.
ResourceAmount LeastOf(const StoreBundleDefinition& bundle, const ResourceAmount& price) {
  const std::vector<Ref<StoreBundlePremiumTier>> tiers = BundleDetailsDialog::TiersOf(bundle);
  if (tiers.empty()) return price;
  // Pairs compare by their first part, and false sorts before true, so tiers in the currency of
  // the price win over cheaper numbers in another. For a price in gold, tiers of 900 gold, 250
  // gold and 100 of something else give 250 gold.
  const auto rank = [&](const Ref<StoreBundlePremiumTier>& tier) {
    return std::pair(tier->resource != price.Type, tier->GetCost());
  };
  const Ref<StoreBundlePremiumTier> least = *std::ranges::min_element(tiers, {}, rank);
  return {least->resource, least->GetCost()};
}

StoreBundleOrder OrderOf(const Ref<StoreBundleDefinition>& bundle, std::size_t currency,
                         int quantity) {
  // The cost is for one piece and the quantity is kept beside it. A CostBefore of 0 means that
  // there is no discount.
  const Price price = PriceOf(*bundle, currency);
  return {.Bundle = bundle,
          .Quantity = quantity,
          .Cost = price.now,
          .CostBefore = price.before.Amount != price.now.Amount ? price.before.Amount : 0};
}

/// As many as the player can pay for. Of gold he can get more.
int MostAtOnce(const StoreBundleDefinition& bundle, const ResourceAmount& cost) {
  // The global setting is the upper bound, and a purchase limit above 0 can only lower it.
  int most = GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxMultiPurchaseQuantity);
  if (bundle.purchaseLimit > 0) most = std::min(most, bundle.purchaseLimit);
  // Gold is not held against the stock, and a price of 0 must not reach the division.
  if (cost.Type == Resources::Gold || cost.Amount <= 0) return most;
  // Rounds down: a stock of 950 at 300 each allows 3. It is 0 if the player can't pay for one.
  return std::min(most, PlayerState::StockOf(cost.Type) / cost.Amount);
}

}  // namespace

// Connects the view to the events that change what it shows. Changes of the product or the service
// go through ShowProduct, since they can switch between money and resources.
void StoreBundleView::OnEnable() {
  Listen(StoreManager::onSkuDetailsUpdated, &StoreBundleView::OnSkuDetailsUpdated);
  Listen(StoreManager::onServiceStateUpdated, [this](PurchaseServiceStates) { ShowProduct(); });
  // RefreshStock needs an item; without one only the availability can be set.
  const auto refreshStock = [this] { Item() ? RefreshStock() : ReCheckBundleState(); };
  Listen(StoreBundleState::_onUpdateStoreBundles, refreshStock);
  Listen(PlayerState::_onUpdatePlayerResources, refreshStock);
  Listen(PlayerOrder::Changed, [this] {
    ShowUsing();
    OnTransaction();
  });
  Listen(StorePurchase::_onBeginTransaction, &StoreBundleView::OnTransaction);
  Listen(StorePurchase::_onEndTransaction, [this](bool) { OnTransaction(); });
  // The setting is read here, so it has to be made before the view is enabled.
  if (loadCardPreviews) {
    Listen(CardInventoryState::_onUpdateCardBundlePreview, &StoreBundleView::OnCardPreviewUpdated);
  }
  NetworkItemView::OnEnable();
}

// Tells whether an order for the equivalent item is still open. It depends on InventoryEquivalent,
// which Refresh sets just before.
void StoreBundleView::ShowUsing() {
  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  BuyingOrUsing = item && ItemUse::OrderOf(item->type).IsOpen();
}

// The order matters. The equivalent item is needed by the steps after it, ShowTexts clears the
// labels before others write them, and ShowName needs the total from ShowContents.
void StoreBundleView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return ReCheckBundleState();
  const StoreBundleDefinition& bundle = *Item();
  IsPromoted = bundle.isPromoted;
  IsRedirect = bundle.IsRedirect();
  IsCardBundle = bundle.IsOfType(StoreBundleItemTypes::DrawPack);
  PurchaseLimit = bundle.purchaseLimit;
  InventoryEquivalent = GameDefinitions::Resources[bundle.inventoryEquivalent];
  ShowUsing();
  // The first currency only; PurchaseCost may differ from it.
  ResourceCost = PriceOf(bundle, 0).now;
  ShowTexts(bundle);
  ShowBulkOffer(bundle);
  ShowContents(bundle);
  ShowName(bundle);
  ShowTimes(bundle);
  if (loadCardPreviews) ShowCardPreviews();
  // Comes last and brings the prices, the ways to buy, the availability and the state of
  // transactions.
  ShowProduct();
}

// What it costs.

void StoreBundleView::RefreshStock() {
  const StoreBundleDefinition& bundle = *Item();
  const Price first = PriceOf(bundle, 0);
  // Moves to the second currency when the stock does not cover the first. If 100 is asked and the
  // player has 80, the second price is shown, whether or not he can pay that one.
  const bool takesSecond = !HasHardCurrency && bundle.ResourceCost.size() > 1 &&
                           PlayerState::StockOf(first.now.Type) < first.now.Amount;
  const Price shown = takesSecond ? PriceOf(bundle, 1) : first;
  LeastCost = LeastOf(bundle, first.now);
  PurchaseCost = shown.now;
  OriginalPurchaseCost = shown.before;
  PurchaseDiscountPercent = HasHardCurrency
                                ? bundle.discountPercent
                                : GetDiscountPercent(shown.now, shown.before,
                                                     takesSecond ? bundle.secondaryDiscountPercent
                                                                 : bundle.discountPercent);
  HasPurchaseDiscount = PurchaseDiscountPercent >= 1;
  // WaysToBuy reads HasHardCurrency and HardCurrencyString, which ShowProduct has to set before it
  // calls this.
  Orders.SetListValue(WaysToBuy());

  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  NumberEquivalentOwned = item ? PlayerState::StockOf(item->type) : 0;
  // The item is only looked into with at least one owned, and without an item that number is 0.
  Usable = NumberEquivalentOwned >= 1 && ItemUse::IsConsumable(item->type);
  ReCheckBundleState();
}

// For money there is a single way, without a cost. Otherwise single pieces in each currency come
// first, then the largest quantity in each, then the bulk bundle. With a limit of 10, gold as the
// first currency and enough for 3 in the second, that is 1, 1, 10, 3 and the bulk offer.
std::vector<StoreBundleOrder> StoreBundleView::WaysToBuy() const {
  if (HasHardCurrency) return {{.Bundle = Item(), .MoneyPrice = HardCurrencyString}};
  std::vector<StoreBundleOrder> single, several;
  for (std::size_t i = 0; i < Item()->ResourceCost.size(); ++i) {
    single.push_back(OrderOf(Item(), i, 1));
    const int most = MostAtOnce(*Item(), *single.back().Cost);
    // A quantity of 1 would repeat the single order.
    if (most > 1) several.push_back(OrderOf(Item(), i, most));
  }
  single.insert(single.end(), several.begin(), several.end());
  const Ref<StoreBundleDefinition> bulk =
      StoreBundleState::Instance->StoreBundles[Item()->bulkBundleId];
  // The bulk bundle is offered just for resources, and not when it has run out itself.
  if (bulk && !bulk->ResourceCost.empty() && WhyUnavailable(*bulk) == Strings::NONE) {
    single.push_back(OrderOf(bulk, 0, 1));
  }
  return single;
}

// Equal prices give 0 even if a percentage is defined. A defined percentage comes next, and only
// without one is it computed: from 200 down to 150 is 50 * 100 / 200, so 25.
int StoreBundleView::GetDiscountPercent(const ResourceAmount& discounted,
                                        const ResourceAmount& original, int percent) {
  if (discounted.Amount == original.Amount) return 0;
  if (percent != 0 || original.Amount == 0) return percent;
  return RoundToInt((float(original.Amount) - float(discounted.Amount)) * 100 /
                    float(original.Amount));
}

/// Its pictures and texts take the place of the single one's, but for the name: it is not sold here
/// alone.
void StoreBundleView::ShowBulkOffer(const StoreBundleDefinition& bundle) {
  const Ref<StoreBundleDefinition> bulk =
      StoreBundleState::Instance->StoreBundles[bundle.bulkBundleId];
  const bool isSold = bulk && !bulk->ResourceCost.empty();
  if (isSold) {
    LabelMap texts = bulk->Labels;
    // Without this the bulk bundle's name would replace the one that ShowTexts has set.
    texts.Remove(LabelTypes::Name);
    PopulateLabels(texts);
  }
  PopulateImages(bundle.Images, isSold ? bulk->Images : ImageMap());
}

// What can be bought now.

void StoreBundleView::OnSkuDetailsUpdated(const SkuDetails& details) {
  // Product details arrive for one product at a time, and those of other offers change nothing
  // here.
  if (Item() && details.ProductId == Item()->productId) ShowProduct();
}

// Having details of the product decides that the offer is paid with money. The two calls at the
// end depend on that and must come after it.
void StoreBundleView::ShowProduct() {
  if (!Item()) return;
  const Handle<StoreManager> manager = StoreManager::Instance;
  const SkuDetails* product = manager ? manager->GetSkuDetails(Item()->productId) : nullptr;
  HasHardCurrency = bool(product);
  HardCurrencyString = product ? product->PriceString : "";
  RefreshStock();
  OnTransaction();
}

// Resource purchases block each other through StorePurchase, while money purchases ask
// StoreManager about this one product. PurchaseConfirmed does nothing while the flag is set.
void StoreBundleView::OnTransaction() {
  if (!HasHardCurrency) {
    AnyTransactionInProgress = StorePurchase::Instance && StorePurchase::Instance->InProgress();
    return;
  }
  AnyTransactionInProgress = !Item() || !StoreManager::Instance->CanPurchase(Item()->productId);
}

// Gives the reason why a bundle can't be bought, or NONE. Validity is judged by the entry that the
// shared state has under this id, so a copy is no better than the offer it came from.
Strings StoreBundleView::WhyUnavailable(const StoreBundleDefinition& bundle) {
  const Ref<StoreBundleDefinition> known =
      StoreBundleState::Instance->StoreBundles[bundle.storeBundleId];
  if (!StoreBundleState::PurchasableStoreBundleValid(known)) return Strings::STORE_OFFER_OVER;
  // A price in resources is enough to keep an offer open; only one sold for money alone depends on
  // the store service.
  if (!bundle.IsSoldForMoney() || !bundle.ResourceCost.empty()) return Strings::NONE;
  const StoreManager& manager = *StoreManager::Instance;
  const bool isOpen = manager.GetSkuDetails(bundle.productId) &&
                      manager.ServiceState() != PurchaseServiceStates::ServiceUnavailable;
  return isOpen ? Strings::NONE : Strings::STORE_CLOSED;
}

// The flag and the text are set from the same reason, so that they can't disagree. A view without
// an item counts as an offer that is over.
void StoreBundleView::ReCheckBundleState() {
  const Strings reason = Item() ? WhyUnavailable(*Item()) : Strings::STORE_OFFER_OVER;
  IsForSale = reason == Strings::NONE;
  UnavailableText = reason == Strings::NONE ? "" : StringTable::GetString(reason);
}

// What it gives.

void StoreBundleView::ShowTexts(const StoreBundleDefinition& bundle) {
  BindingUtils::ClearValues(Labels);
  PopulateLabels(bundle.Labels);
}

/// What saves time, or makes the player a VIP for some, is named by how much; all else by how many.
void StoreBundleView::ShowName(const StoreBundleDefinition& bundle) {
  HasSubtitle = !Labels[LabelTypes::SubDescription]->empty();
  HasDeal = !Labels[LabelTypes::RequestText]->empty();
  // Fills the quantity into the name, so ShowContents must have counted it.
  Labels[LabelTypes::Name] = Format(*Labels[LabelTypes::Name], *TotalBundleQuantity);
  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  // The rest concerns only names that depend on what one unit of the item does.
  if (!item || !bundle.Labels.ContainsKey(LabelTypes::Name)) return;
  const std::vector<ResourceAmount> contents = ResourceEffectDefinition::Unbox(item->type, 1);
  if (contents.empty()) return;
  const ResourceAmount& content = contents.front();
  const bool isPercent = item->behaviour == ResourceClasses::ProductionSpeedUpPercent;
  const bool isXp = item->behaviour == ResourceClasses::VipXp;
  // Amounts that are neither VIP points nor a duration keep the name with the quantity.
  if (!isXp && content.Type != Resources::Duration) return;
  const std::string amount =
      isXp || isPercent ? ToText(content.Amount)
                        : TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(content.Amount));
  const Strings name =
      isPercent ? Strings::PRODUCTION_SPEEDUP_PERCENT : bundle.Labels[LabelTypes::Name];
  // Starts again from the string's id, because the label above already has the quantity filled in.
  // An item worth 3600 seconds is named by one hour and not by a count of 1.
  Labels[LabelTypes::Name] = Format(StringTable::GetString(name), amount);
}

// Works out the contents first, since the totals and the choice between one kind and several
// follow from them.
void StoreBundleView::ShowContents(const StoreBundleDefinition& bundle) {
  std::vector<ResourceAmount> contents;
  std::vector<ResourceAmount> loot = bundle.Loot;
  if (const Ref<ResourceDefinition>& item = InventoryEquivalent) {
    const std::vector<ResourceAmount> inside = ResourceEffectDefinition::Unbox(item->type, 1);
    // A pack is shown as the first thing inside it: one that opens to 500 of a resource counts as
    // 500 and not as 1. An item that is not opened this way shows itself, and its possible loot if
    // the bundle names none.
    const bool isOpened = item->behaviour == ResourceClasses::Pack && !inside.empty();
    contents = {isOpened ? ResourceAmount(inside.front().Type, inside.front().Amount)
                         : ResourceAmount(item->type, 1)};
    if (!isOpened && loot.empty()) loot = ResourceEffectDefinition::PossibleLoot(item->type);
  } else {
    contents = StoreBundleOrder{.Bundle = Item()}.Contents();
  }
  std::vector<OfferedMonsters> monsters;
  for (const StoreBundleItem& line : bundle.Content) {
    // Lines without a monster are covered by the resource contents.
    if (!line.MonsterDefinition || line.Quantity < 1) continue;
    monsters.push_back({New<Monster>(line.MonsterDefinition->CardId), line.Quantity});
  }
  Monsters = std::move(monsters);
  // Adds up all kinds: 2 of one and 3 of another make 5. HasQuantity still stays off then, as a
  // single number would not tell which is meant.
  int total = 0;
  for (const ResourceAmount& one : contents) total += one.Amount;
  TotalBundleQuantity = total;
  HasQuantity = contents.size() == 1 && total > 1;
  MixedContents = contents.size() > 1 ? contents : std::vector<ResourceAmount>();
  ResourceContents = std::move(contents);
  // Drops empty entries and the item itself, which is already shown as the content.
  std::erase_if(loot, [&](const ResourceAmount& one) {
    return one.Amount < 1 || one.Type == bundle.inventoryEquivalent;
  });
  Loot = std::move(loot);
}

TimeSpan StoreBundleView::DurationOf(const StoreBundleItem& line) {
  if (!line.ResourceDefinition) return {};
  return ResourceEffectDefinition::TimeOf(line.ResourceDefinition->type, line.Quantity);
}

void StoreBundleView::ShowTimes(const StoreBundleDefinition& bundle) {
  IsPremiumDrawPack = bundle.isPremiumDrawPack;
  IsPremiumDrawPackCooldown = bundle.IsPremiumDrawPackCooldown();
  // While a premium pack is on sale its own end time counts; in its cooldown, and for other
  // bundles, the general one does.
  const bool isOnSale = IsPremiumDrawPack && !IsPremiumDrawPackCooldown;
  EndTime = isOnSale ? TimeUtils::FromUnixTime(bundle.premiumEndTime) : bundle.EndTime();
  HasEndTime = isOnSale || bundle.HasEndTime();
}

void StoreBundleView::ShowCardPreviews() {
  const auto& known = CardInventoryState::Instance->CardBundlePreviews;
  const StoreBundles bundle = Item()->storeBundleId;
  // Set before the request, so that OnCardPreviewUpdated can clear it when the preview comes.
  LoadingCards = !known.ContainsKey(bundle);
  CardPreviews.SetListValue(known[bundle]);
  // Asked for only if it is not known yet.
  if (LoadingCards) CardInventoryState::Instance->RequestCardPreviews(bundle);
}

void StoreBundleView::OnCardPreviewUpdated(const Server::CardBundlePreview& preview) {
  // The event is shared by all offers, so previews of other bundles are ignored.
  if (!Item() || preview.storeBundleId != Item()->storeBundleId) return;
  LoadingCards = false;
  CardPreviews.SetListValue(
      CardInventoryState::Instance->CardBundlePreviews[preview.storeBundleId]);
}

// Lists.

int StoreBundleView::Compare(const StoreBundleView& a, const StoreBundleView& b) {
  // Views without an item sort last: with only a filled it is 0 - 1 = -1, with only b 1, and with
  // neither 0.
  if (!a.Item() || !b.Item()) return int(bool(b.Item())) - int(bool(a.Item()));
  return StoreBundleDefinition::Compare(*a.Item(), *b.Item());
}

// Turns away bundles whose equivalent item could not be shown or used properly. A bundle without
// an equivalent passes at once; one whose item is not defined fails and is logged.
bool StoreBundleView::ValidateStoreBundle(const StoreBundleDefinition& bundle) {
  if (bundle.inventoryEquivalent == Resources()) return true;
  const Ref<ResourceDefinition> item = GameDefinitions::Resources[bundle.inventoryEquivalent];
  if (!item) {
    VNOutput::LogError(Format("Bundle {0} failed validation due to missing equivalent resource.",
                              bundle.storeBundleId));
    return false;
  }
  // These kinds are named or used by their effects, so a missing entry makes the bundle fail.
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

void OfferedMonstersView::Refresh() {
  ItemView::Refresh();
  Card = Item().Card;
  Count = Item().Count;
}

// Ways to buy.

void StoreBundleOrderView::Refresh() {
  ItemView::Refresh();
  const StoreBundleOrder& order = Item();
  const Handle<StoreBundleView> offer = Object().GetInParents<StoreBundleView>();
  if (!order.Bundle || !offer) return;
  // An order for a bundle other than the offer's own is the bulk one. It has a quantity of 1, so
  // the number on the button comes from its first line: a bundle of 10 reads as 10.
  const bool isBulk = order.Bundle != offer->Item() && !order.Bundle->Content.empty();
  const int count = isBulk ? order.Bundle->Content.front().Quantity : order.Quantity;
  const Strings name = order.Bundle->isDrawPack ? Strings::STORE_DRAW_CARDS
                       : count > 1              ? Strings::STORE_BUY_SEVERAL
                                                : Strings::BUTTON_BUY;
  Name = Format(StringTable::GetString(name), count);
  IsForMoney = !order.Cost;
  HardCurrencyString = order.MoneyPrice;
  HasDiscount = order.CostBefore > 0;
  // The first order of the list is the main one, so the order in WaysToBuy decides which button
  // stands out.
  IsMain = order == offer->Orders->front();
  // An order for money has no resource cost to show.
  if (!order.Cost) return;
  Cost = order.Total();
  // The earlier price is for one piece: 100 before and a quantity of 3 give 300, to stand beside
  // the total.
  CostBefore = ResourceAmount(order.Cost->Type, order.CostBefore * order.Quantity);
}

void StoreBundleOrderView::Purchase() {
  // Outside of an offer the button does nothing; otherwise the order goes through the same checks
  // as the others.
  if (const auto offer = Object().GetInParents<StoreBundleView>()) offer->PurchaseConfirmed(Item());
}

// Runs before a view is filled, so an invalid bundle leaves no empty place in the list.
bool StoreBundleListView::IncludeItem(const Ref<StoreBundleDefinition>& bundle) {
  return bundle && StoreBundleView::ValidateStoreBundle(*bundle);
}

void StoreBundleListView::ProcessView(StoreBundleView& view, int) {
  if (!parentMenu) return;
  // Tells the page about the end of each transaction, failed ones included. Without a parent page
  // the view keeps the callback it has.
  view.OnEndTransactionCallback = {parentMenu.get(), &StoreBundlesPage::TransactionEnded};
}
