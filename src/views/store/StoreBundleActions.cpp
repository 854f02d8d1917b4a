// What the buttons of an offer do.
#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundlePurchaseCallbackParameters.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "model/store/StoreHubParameters.h"
#include "model/store/StoreManager.h"
#include "model/store/StoreMappings.h"
#include "model/store/StorePurchase.h"
#include "texts/LanguageUtils.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/TutorialFacts.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "views/rewards/DrawnCards.h"
#include "views/store/BoughtItems.h"
#include "views/store/ItemUse.h"
#include "views/store/StoreBundleView.h"

namespace {

using enum GuiPageIdentifier;

/// A purchase from the player's consent to its result. It needs no view.
struct Purchase {
  // Carries the request that Send hands to Buy; the page that Begin opens gets the same
  // parameters.
  StoreBundlePurchaseCallbackParameters parameters;
  // PurchaseConfirmed sets at most one of the two. With both at None, Begin sends the request
  // without opening a page.
  GuiPageIdentifier overlay{}, dialog{};  // that show what it brings
  // Chooses between ShowResult and ShowCards once the purchase has succeeded.
  bool showsResult = false;
  // The first is all that the order brings, the second just the part that UseBought uses up at
  // once.
  std::vector<ResourceAmount> contents, itemsToUse;
  ResourceAmount price;
  Callback<void(bool success)> ended;

  // Opens the waiting page, if there is one, and sends the request from that page's callback. The
  // callbacks copy the whole struct, because the local object in PurchaseConfirmed is gone by the
  // time they run.
  void Begin() const;

 private:
  void Send() const;
  void OnAnswered(const StorePurchase::Result& result, const BoughtItems& bought) const;
  void UseBought() const;
  void ShowResult(const StorePurchase::Result& result) const;
  void ShowCards(const StorePurchase::Result& result) const;
  void HidePages() const;
};

// Turns the server's gains into the client's ResourceAmount and passes the card ids on, so one
// dialog can show both.
GuiPageData PageOf(const StorePurchase::Result& result) {
  StorePurchaseResultDialogParameters shown{.CardIds = result.cardIds};
  for (const Server::ResourceAmount& gain : result.resources) {
    shown.ResourcesGained.emplace_back(gain);
  }
  return {s_dialog_store_purchase_results_page, shown};
}

/// The page that shows what it brings is there before the answer.
void Purchase::Begin() const {
  // The consent may come late, after a capacity warning or a prompt for gold, and another purchase
  // may have begun since.
  if (StorePurchase::Instance->InProgress()) return;
  if (overlay != None) {
    OverlaySystem::ShowPage({overlay, parameters}, {kNoOwner, [*this] { Send(); }});
  } else if (dialog != None) {
    DialogSystem::ShowPage({dialog, parameters},
                           {.whenLoaded = {kNoOwner, [*this](GuiPage&) { Send(); }}});
  } else {
    Send();
  }
}

void Purchase::Send() const {
  // BoughtItems is built with the callback, so before Buy runs. It stays with the request until
  // OnAnswered gets it.
  const bool isBought = StorePurchase::Instance->Buy(
      parameters.PurchaseRequest,
      {kNoOwner, [*this, bought = BoughtItems(contents, price)](
                     const StorePurchase::Result& result) { OnAnswered(result, bought); }});
  // No answer will come to this purchase then, so the page that Begin opened has to go here.
  if (!isBought) HidePages();  // another one runs
}

// Reports the outcome through ended first, whether good or bad. A failure then closes the waiting
// pages and explains itself; a success uses what is to be used and shows the rest.
void Purchase::OnAnswered(const StorePurchase::Result& result, const BoughtItems& bought) const {
  ended(result.success);
  if (!result.success) {
    HidePages();
    // Without a reason there is no message to show, so the object made before the purchase speaks
    // instead.
    if (!result.failureReason) return bought.TellOfLost();
    return GeneralInfoDialog::ShowAtOnce(
        {Strings::MENU_ERROR, OptionallyLocalisedString(*result.failureReason)});
  }
  // This only sets up a wait for the stock, so the result is shown without delay.
  UseBought();
  showsResult ? ShowResult(result) : ShowCards(result);
}

/// The page that waits for them does it, unless the player has gone on before.
void Purchase::ShowCards(const StorePurchase::Result& result) const {
  // Purchases without cards end here when ShowsResult has said no. In the enforced tutorial no
  // results dialog is opened from here either.
  if (result.cardIds.empty() || TutorialFacts::InEnforcedFTUE()) return;
  DrawnCards::OnceThere(result.cardIds, {kNoOwner, [*this, result](const auto&) {
                                           // Looked up when the cards are there and not before,
                                           // since the player can close the waiting page in
                                           // between. The dialog is then the fallback that still
                                           // shows him what he drew.
                                           const bool isWaiting = OverlaySystem::IsOpen(overlay) ||
                                                                  DialogSystem::PageIsOpen(dialog);
                                           if (!isWaiting) DialogSystem::ShowPage(PageOf(result));
                                         }});
}

/// Once they are in the player's stock.
void Purchase::UseBought() const {
  const auto isInStock = [](const ResourceAmount& one) {
    return PlayerState::StockOf(one.Type) >= one.Amount;
  };
  // The first callback is the action and the second its condition: each item must be in stock in
  // at least the bought amount. For 2 of one buff and 1 of another, both have to be there before
  // Use is called once with the whole list.
  CoroutineUtils::OnceTold({kNoOwner, [items = itemsToUse] { ItemUse::Use(items); }},
                           {kNoOwner, [items = itemsToUse, isInStock] {
                              return std::ranges::all_of(items, isInStock);
                            }});
}

void Purchase::ShowResult(const StorePurchase::Result& result) const {
  // The two rune packs are silent only while the map is open; bought elsewhere, they get the
  // dialog like other packs.
  const bool isRune = result.storeBundleId == StoreBundles::AllianceTeleportRunePack ||
                      result.storeBundleId == StoreBundles::AdvancedTeleportRunePack;
  const GuiPageIdentifier menu = MenuSystem::CurrentlyOpenPage();
  // The map goes on with the teleport, and the synthesis with its cards.
  if ((isRune && menu == s_menu_main_map) || menu == s_menu_synthesis_animation) return;
  // With the bundle details on screen the result queues behind them; otherwise it is shown
  // directly.
  const GuiPageData page = PageOf(result);
  DialogSystem::CurrentlyOpenPage() == s_dialog_bundle_details
      ? DialogSystem::EnqueuePageAfterCurrent(page)
      : DialogSystem::ShowPage(page);
}

/// They would wait for ever.
void Purchase::HidePages() const {
  // These two are closed whatever the purchase itself had opened; its own pages follow, with None
  // skipped.
  DialogSystem::CullPage(s_dialog_card_draw_results_page);
  OverlaySystem::HidePage(s_overlay_card_draw_animation);
  if (overlay != None) OverlaySystem::HidePage(overlay);
  if (dialog != None) DialogSystem::ClosePages({dialog});
}

/// Cards that are drawn come face down, if the player likes it so.
bool DrawsAreAnimated() {
  const Handle<GraphicsSettingManager> settings = GraphicsSettingManager::Instance;
  // Without a settings manager the animation is on. StoreBundlePurchaseCallbackParameterComponent
  // decides the same way, and the two must agree on which page opens.
  return !settings || settings->EnableCardDrawAnimation;
}

/// Things that only count need no dialog, and neither do those that are used at once.
bool ShowsResult(const StoreBundleOrder& order, const std::vector<ResourceAmount>& used) {
  // A draw pack is left to ShowCards. Otherwise the dialog appears if something remains after the
  // immediate use: with 3 kinds of content and 1 used, 1 < 3 holds, while with 1 of 1 used it does
  // not. The last conditions look at the class of the item that the bundle stands for.
  const ResourceClasses item = ResourceDefinition::ClassOf(order.Bundle->inventoryEquivalent);
  return !order.Bundle->isDrawPack && (used.empty() || used.size() < order.Contents().size()) &&
         !StoreMappings::Has(StoreMappings::SpeedupResourceClasses, item) &&
         item != ResourceClasses::VipTime && item != ResourceClasses::VipXp;
}

/// Premium packs have a page of their own.
GuiPageData DetailsOf(const Ref<StoreBundleDefinition>& pack, bool includeOtherBundles) {
  return {pack->isPremiumDrawPack ? s_dialog_premium_bundle_details : s_dialog_bundle_details,
          BundleDetailsParameters{pack, includeOtherBundles}};
}

}  // namespace

// Buying.

std::vector<ResourceAmount> StoreBundleOrder::Contents() const {
  // Multiplies each line by the number of bundles: a line of 5 in an order for 3 gives 15. Lines
  // without a resource are left out, so the result can be empty, and two lines of the same type
  // stay separate.
  std::vector<ResourceAmount> contents;
  for (const StoreBundleItem& line : Bundle->Content) {
    if (!line.ResourceDefinition) continue;
    contents.emplace_back(line.ResourceDefinition->type, line.Quantity * Quantity);
  }
  return contents;
}

// Buys one piece at the bundle's first price. For real money the cost stays unset, which is how
// PurchaseConfirmed tells the two ways of paying apart.
void StoreBundleView::Purchase() {
  if (!Item()) return;
  StoreBundleOrder order{.Bundle = Item()};
  if (!HasHardCurrency) order.Cost = ResourceCost;
  PurchaseConfirmed(order);
}

// PurchaseCost can be in the second currency, when RefreshStock found too little of the first.
// Purchase would still charge the first one.
void StoreBundleView::PurchaseAtShownCost() {
  if (HasHardCurrency) return Purchase();
  PurchaseConfirmed({.Bundle = Item(), .Cost = PurchaseCost});
}

// Every way to buy ends here, including the tiers and the order buttons. It checks the offer,
// sends money purchases to StoreManager, and for the others builds a Purchase that begins after
// the capacity warning and the check of funds.
void StoreBundleView::PurchaseConfirmed(const StoreBundleOrder& order) {
  if (!order.Bundle || AnyTransactionInProgress) return;
  // Checked again at the press of the button, because an offer can run out while it is on screen.
  const Strings reason = WhyUnavailable(*order.Bundle);
  if (reason != Strings::NONE) return GeneralInfoDialog::ShowAtOnce({Strings::MENU_ERROR, reason});
  OverlaySystem::HidePage(s_overlay_card_draw_animation);
  // No cost means real money. StoreManager then takes over, and just a refusal to start is
  // reported here.
  if (!order.Cost) {
    if (StoreManager::Instance->PurchaseSku(order.Bundle->storeBundleId)) return;
    return GeneralInfoDialog::ShowAtOnce(
        {Strings::MENU_ERROR, Strings::ERROR_PURCHASE_FAILED_GENERIC});
  }
  const std::vector<ResourceAmount> used = ItemsToUse(order);
  // A draw waits on the overlay or on the dialog, never both; anything else waits on neither. The
  // struct below needs its leading colons because the member function Purchase hides its name
  // inside this class.
  const bool isDraw = order.Bundle->isDrawPack, isAnimated = isDraw && DrawsAreAnimated();
  ::Purchase purchase{
      .parameters = {.Bundle = order.Bundle,
                     .PurchaseRequest = {.storeBundleId = order.Bundle->storeBundleId,
                                         .quantity = order.Quantity,
                                         .spendResources = {{.type = order.Cost->Type,
                                                             .amount = order.Cost->Amount}}}},
      .overlay = isAnimated ? s_overlay_card_draw_animation : None,
      .dialog = isDraw && !isAnimated ? s_dialog_card_draw_results_page : None,
      .showsResult = ShowsResult(order, used),
      .contents = order.Contents(),
      .itemsToUse = used,
      .price = order.Total(),
      .ended = {this, [this, item = Item()](bool success) { OnPurchased(item, success); }}};
  // Holds copies of all it needs, so the warning dialog can run it later. The name is worked out
  // now, as it depends on what the view shows at this moment.
  const Callback<void()> pay{kNoOwner,
                             [cost = order.Total(), purchase, name = GetPurchaseName(order)] {
                               SpendGate::CanAffordOrPromptForGold(
                                   {cost}, name, {kNoOwner, [purchase] { purchase.Begin(); }});
                             }};
  // Only what goes straight into the stores can overflow them. An order of 500 of a plain resource
  // and 2 consumable packs is tested with the 500 alone.
  std::vector<ResourceAmount> stored = order.Contents();  // other items wait until they are used
  std::erase_if(stored, [](const ResourceAmount& one) { return ItemUse::IsConsumable(one.Type); });
  // With enough room the payment goes ahead at once; otherwise the dialog receives it and no
  // request is sent from here.
  if (!PlayerState::Instance->ResourcesWillCauseOverflow(stored)) return pay();
  DialogSystem::ShowPage({s_dialog_store_warn_capacity, StoreWarnCapacityDialogParameters{pay}});
}

/// The view may show another offer by now.
void StoreBundleView::OnPurchased(const Ref<StoreBundleDefinition>& item, bool success) {
  // The item is the one shown when the order was made. Success is announced just for that one, but
  // the end of the transaction is reported in either case.
  if (success && item == Item()) OnTransactionSuccess();
  OnEndTransactionCallback(success);
}

// Finds the buffs that should start right after the purchase. Anything that is no StatBuff, or
// that a running buff blocks, is removed and stays in stock.
std::vector<ResourceAmount> StoreBundleView::ItemsToUse(const StoreBundleOrder& order) const {
  const Resources item = order.Bundle->inventoryEquivalent;
  // The equivalent item is counted in pieces of the order, so 2 bundles give 2 items. Another
  // bundle, such as the bulk one, is judged by its contents.
  const bool isItem = order.Bundle == Item() && item != Resources();
  std::vector<ResourceAmount> items =
      isItem ? std::vector{ResourceAmount(item, order.Quantity)} : order.Contents();
  std::erase_if(items, [](const ResourceAmount& one) {
    return ResourceDefinition::ClassOf(one.Type) != ResourceClasses::StatBuff ||
           !PlayerState::Instance->GetBlockingBuffs(one.Type).empty();
  });
  return items;
}

// Builds the name that SpendGate gets with the cost. A bundle with a single resource is named by
// what one unit of it does, such as a duration; the others by their total quantity.
std::string StoreBundleView::GetPurchaseName(const StoreBundleOrder& order) const {
  const StoreBundleDefinition& bundle = *order.Bundle;
  const std::string name = StringTable::GetString(bundle.Labels[LabelTypes::Name]);
  if (bundle.isPremiumDrawPack) {
    return Format(StringTable::GetString(Strings::STORE_DRAW_FROM_PACK_CONFIRM), order.Quantity,
                  name);
  }
  const StoreBundleItem* only = bundle.Content.size() == 1 ? &bundle.Content.front() : nullptr;
  if (!only || !only->ResourceDefinition) return Format(name, *TotalBundleQuantity);
  const auto contents = ResourceEffectDefinition::Unbox(only->ResourceDefinition->type, 1);
  // The first effect of one unit; 0 if nothing is defined for it.
  const int amount = contents.empty() ? 0 : contents.front().Amount;
  auto time = [&](int count) {
    // The amount is in seconds and is multiplied as a double, which keeps large products from
    // overflowing an int. With 3600 and a count of 3 it is 10800 seconds, so three hours.
    return TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(double(amount) * count));
  };
  auto ofProduction = [&](const std::string& value) {
    // Formats twice: the value goes into the text for production, and that into the bundle's name.
    return Format(name,
                  Format(StringTable::GetString(Strings::MONSTER_PRODUCTION_SPEEDUP_TYPE), value));
  };
  switch (only->ResourceDefinition->behaviour) {
    case ResourceClasses::VipXp:
      return Format(name, amount);
    case ResourceClasses::ProductionSpeedUpPercent:
      return ofProduction(ToText(amount));
    case ResourceClasses::ProductionSpeedUp:
      return ofProduction(time(1));
    case ResourceClasses::SpeedUp:
    case ResourceClasses::VipTime:
      return Format(name, time(1));
    case ResourceClasses::StatBuff:
      return Format(StringTable::GetString(Strings::STORE_BUY_BOOST_CONFIRM), time(only->Quantity),
                    StringTable::GetString(Item()->Labels[LabelTypes::Name]));
    case ResourceClasses::Renewable:
      // Up to 999 the number is written out; from 1000 on it is abbreviated.
      return Format(name, TotalBundleQuantity < 1000
                              ? ToText(*TotalBundleQuantity)
                              : LanguageUtils::FormatAbbreviated(*TotalBundleQuantity, 1));
    default:
      return Format(name, *TotalBundleQuantity);
  }
}

// Using.

void StoreBundleView::UsePack() {
  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  // A bundle without an equivalent item has nothing to use, and the button does nothing.
  if (item) ItemUse::Choose(item->type);
}

// Details.

void StoreBundleView::ShowDetailsDialog() { ShowDetails(false); }
void StoreBundleView::ShowDetailsAfterCurrentDialog() { ShowDetails(true); }

void StoreBundleView::ShowDetails(bool afterCurrentDialog) {
  if (!Item()) return;
  const StoreBundleDefinition& bundle = *Item();
  // Redirects come first, as they lead to a place in the store and open no dialog, even when one
  // was to be queued.
  if (bundle.IsRedirect()) {
    const bool isInStore = MenuSystem::CurrentlyOpenPage() == s_menu_store_hub;
    return MenuSystem::MoveToPage({s_menu_store_hub, StoreHubParameters::ForBundle(bundle)},
                                  {.replaceCurrent = isInStore});
  }
  const GuiPageData page =
      bundle.isDrawPack
          ? DetailsOf(Item(), !interstitial)
          : GuiPageData{s_dialog_promo_contents, StoreBundlePromotionDialogParameters{Item()}};
  afterCurrentDialog ? DialogSystem::EnqueuePageAfterCurrent(page) : DialogSystem::ShowPage(page);
}

void StoreBundleView::ShowDetailsOf(StoreBundles bundle) {
  // Takes the offer from the shared state by its id and not from the view's item. An unknown id
  // opens nothing.
  const Ref<StoreBundleDefinition> known = StoreBundleState::Instance->StoreBundles[bundle];
  if (known) DialogSystem::ShowPage(DetailsOf(known, true));
}

void StoreBundleView::ShowFullCardLineup() {
  DialogSystem::ShowPage({s_dialog_card_draw_all, CardDrawAllDialogParameters{Item()}});
}
void StoreBundleView::ShowFullCardDetails() {
  DialogSystem::ShowPage({s_dialog_card_gatcha_breakdown, CardDrawAllDialogParameters{Item()}});
}
void StoreBundleView::ShowPremiumHelpDialog() {
  DialogSystem::ShowPage({s_dialog_help_premium_bundles, BundleHelpDialogParameters{Item()}});
}
