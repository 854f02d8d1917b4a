/*
 * Shows an item with its stock, price and cooldown, and lets the player buy or use it. HowToUse
 * supplies the action and UseOrder the order that marks it as under way; while that order is open,
 * BuyingOrUsing is set and both buttons do nothing. Buying sends a request and uses the item once
 * the answer is handled, while using may first ask for a number. The list decides which items are
 * offered at all.
 */
#include "views/spending/ConsumableItemView.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "model/player/PremiumPrice.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundleState.h"
#include "net/GameServer4X.h"
#include "protocol/Resources.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/resources/ResourceView.h"
#include "views/spending/ConsumeMultipleDialog.h"
#include "views/store/BoughtItems.h"
#include "views/store/StoreBundleView.h"

MEMBERS(ConsumableItemView, Owned, AnySpeedupsOwned, IsSold, BuyingOrUsing, PremiumCost,
        CooldownTime, PurchaseItem, ConsumeItem)
MEMBERS(ConsumableItemListView, resourceClasses)

void ConsumableItemView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const ResourceDefinition& item = *Item();
  PopulateLabels(item.Labels);
  ResourceView::ProcessLabels(Labels, item.type);
  PopulateImages(item.Images);
  Owned = PlayerState::StockOf(item.type);
  AnySpeedupsOwned = Owned > 0;
  IsSold = item.purchasable;
  PremiumCost = ResourceAmount::Gold(PremiumPrice::Of(item.type, 1));
  const Ref<ResourceEffectDefinition> effect = GameDefinitions::ResourceEffects[item.type];
  CooldownTime = TimeSpan::FromSeconds(effect ? effect->CooldownSeconds : 0);
  ShowBusy();
}

void ConsumableItemView::ShowBusy() { BuyingOrUsing = Item() && UseOrder().IsOpen(); }

int ConsumableItemView::CompareTo(const ConsumableItemView* other) const {
  // Views without an item go last: if only this one is empty the result is 1 - 0 = 1, if only the
  // other is, 0 - 1 = -1, and for two empty ones 0.
  if (!Item() || !other->Item()) return int(bool(other->Item())) - int(bool(Item()));
  return ResourceDefinition::Compare(Item()->type, other->Item()->type);
}

/// The offer of the store on its object sells the item: what is bought there is used at once.
void ConsumableItemView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerOrder::Changed, &ConsumableItemView::ShowBusy);
  Listen(PlayerState::_onUpdatePlayerResources, &ConsumableItemView::Refresh);
  if (const Handle<StoreBundleView> offer = Object().Get<StoreBundleView>()) {
    Listen(offer->OnTransactionSuccess, &ConsumableItemView::UseBought);
  }
}

void ConsumableItemView::UseBought() {
  if (Item()) HowToUse()(Item()->type, 1);
}

void ConsumableItemView::PurchaseItem() {
  if (!Item() || !Item()->purchasable || BuyingOrUsing) return;
  // Captures copies and not the view, so that it still buys and uses the right item if the view
  // has changed or gone by then.
  const auto buy = [order = UseOrder(), item = Item()->type, use = HowToUse(),
                    price = *PremiumCost] {
    // Checked again, because the player may have been asked for gold in between and another order
    // may have been opened.
    if (order.IsOpen()) return;
    const auto answered = [item, use, bought = BoughtItems({{item, 1}}, price)](int, int status) {
      if (IsHandled(status)) return use(item, 1);
      // He may not want it used any more, but he has to know that it's his.
      IsLost(status) ? bought.TellOfLost() : RefusalMessage::ShowIfRefused(status);
    };
    GameServer4X::Send(Server::RequestResourcePurchase{.resourceType = item, .quantity = 1},
                       order.UntilAnswered({kNoOwner, answered}));
  };
  SpendGate::CanAffordOrPromptForGold({PremiumCost}, Labels[LabelTypes::Name], {kNoOwner, buy});
}

void ConsumableItemView::ConsumeItem() {
  if (!Item() || BuyingOrUsing) return;
  const bool isFree = Item()->type == Resources::InstantComplete;
  // No more than can be used and than is in stock: a count of 5 with 3 owned gives 3 and asks how
  // many. InstantComplete is taken as 1 without a look at the stock, and a single item is used
  // without asking.
  const int most = isFree ? 1 : std::min(ConsumableCount(), PlayerState::StockOf(Item()->type));
  if (most < 1) return;
  most == 1 ? HowToUse()(Item()->type, 1) : AskHowMany(most);
}

void ConsumableItemView::AskHowMany(int most) {
  const Resources item = Item()->type;
  // Count and order are tested when the dialog answers, not when it opens: a count of 0 uses
  // nothing, nor does an order that has been opened since.
  const auto use = [item, order = UseOrder(), use = HowToUse()](int count) {
    if (count > 0 && !order.IsOpen()) use(item, count);
  };
  ConsumeMultipleDialogParameters parameters{.ResourceToConsume = {item, most},
                                             .ConsumedCallback = {kNoOwner, use}};
  // Has to run before ShowPage, which gets the parameters as they are after this call.
  ProcessConsumeParameters(parameters);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_consume_multiple, parameters});
}

bool ConsumableItemListView::ShowsClassOf(const ResourceDefinition& item) const {
  // VipTimeTest is left out even where its class is among those listed.
  return item.type != Resources::VipTimeTest &&
         std::ranges::count(resourceClasses, item.behaviour) > 0;
}

bool ConsumableItemListView::IncludeItem(const Ref<ResourceDefinition>& item) {
  // An item of the right class still needs an equivalent bundle in the store to be listed.
  return ShowsClassOf(*item) && StoreBundleState::Instance->GetEquivalentBundle(item->type);
}
