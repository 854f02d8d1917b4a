#include "views/spending/ConsumableItemView.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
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

namespace {

constexpr double kSecondsUntilFree = 0.5;

}  // namespace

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
}

int ConsumableItemView::CompareTo(const ConsumableItemView* other) const {
  if (!Item() || !other->Item()) return int(bool(other->Item())) - int(bool(Item()));
  return ResourceDefinition::Compare(Item()->type, other->Item()->type);
}

/// The offer of the store on its object sells the item: what is bought there is used at once.
void ConsumableItemView::OnEnable() {
  ItemView::OnEnable();
  if (const Handle<StoreBundleView> offer = Object().Get<StoreBundleView>()) {
    Listen(offer->OnTransactionSuccess, &ConsumableItemView::UseBought);
  }
}

void ConsumableItemView::UseBought() {
  if (!Item()) return;
  Begin();
  ConfirmConsumeItem(Item()->type, 1);
}

void ConsumableItemView::OnDisable() {
  ending_.Stop();
  BuyingOrUsing = false;
}

void ConsumableItemView::SetBuyingOrUsing(bool busy) {
  ending_.Stop();
  if (busy) {
    BuyingOrUsing = true;
  } else if (BuyingOrUsing) {
    ending_ = CoroutineUtils::Delay({this, [this] { BuyingOrUsing = false; }}, kSecondsUntilFree);
  }
}

void ConsumableItemView::Begin() {
  SetBuyingOrUsing(true);
  _onPurchasingStateChanged(true);
}

void ConsumableItemView::OnItemConsumed() {
  _onPurchasingStateChanged(false);
  SetBuyingOrUsing(false);
}

void ConsumableItemView::PurchaseItem() {
  if (!Item() || !Item()->purchasable || BuyingOrUsing) return;
  auto buy = [this, item = Item()->type] {
    Begin();
    // After a break of the line he may not want it used any more, but he has to know that it's his.
    const auto answered = [view = Handle(this), item,
                           bought = BoughtItems({{item, 1}}, PremiumCost)](int, int status) {
      if (view) view->OnBought(item, IsHandled(status));
      IsLost(status) ? bought.TellOfLost() : RefusalMessage::ShowIfRefused(status);
    };
    GameServer4X::Send(Server::RequestResourcePurchase{.resourceType = item, .quantity = 1},
                       {kNoOwner, answered});
  };
  SpendGate::CanAffordOrPromptForGold({PremiumCost}, Labels[LabelTypes::Name], {this, buy});
}

void ConsumableItemView::OnBought(Resources item, bool success) {
  Refresh();
  success ? ConfirmConsumeItem(item, 1) : OnItemConsumed();
}

void ConsumableItemView::ConsumeItem() {
  if (!Item() || BuyingOrUsing) return;
  const bool isFree = Item()->type == Resources::InstantComplete;
  const int most = isFree ? 1 : std::min(ConsumableCount(), PlayerState::StockOf(Item()->type));
  if (most < 1) return;
  Begin();
  most == 1 ? ConfirmConsumeItem(Item()->type, 1) : AskHowMany(most);
}

void ConsumableItemView::AskHowMany(int most) {
  const Resources item = Item()->type;
  ConsumeMultipleDialogParameters parameters{
      .ResourceToConsume = {item, most},
      .ConsumedCallback = {this, [this, item](int count) {
                             if (count < 1) return OnItemConsumed();
                             Begin();  // the dialog has hidden the view, which ends its waiting
                             ConfirmConsumeItem(item, count);
                           }}};
  ProcessConsumeParameters(parameters);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_consume_multiple, parameters});
}

bool ConsumableItemListView::ShowsClassOf(const ResourceDefinition& item) const {
  return item.type != Resources::VipTimeTest &&
         std::ranges::count(resourceClasses, item.behaviour) > 0;
}

bool ConsumableItemListView::IncludeItem(const Ref<ResourceDefinition>& item) {
  return ShowsClassOf(*item) && StoreBundleState::Instance->GetEquivalentBundle(item->type);
}

void ConsumableItemListView::ViewAdded(ConsumableItemView& view) {
  view._onPurchasingStateChanged += {this, &ConsumableItemListView::OnButtonUpdate};
}

void ConsumableItemListView::ViewRemoved(ConsumableItemView& view) {
  view._onPurchasingStateChanged -= {this, &ConsumableItemListView::OnButtonUpdate};
}

void ConsumableItemListView::OnButtonUpdate(bool disableAllButtons) {
  for (ConsumableItemView& view : Views()) {
    view.SetBuyingOrUsing(disableAllButtons);
    view.Refresh();
  }
}
