/*
 * Shows the VIP items with the player's stock of each, and uses them up. The class of an item
 * decides whether it asks the server for VIP experience or for more VIP time. Using one books the
 * items first, then sends the request, and takes the booking back if the server refuses. The list
 * refreshes its views when resources or the VIP state change.
 */
#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/ResourceClasses.h"
#include "model/player/Payment.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "ui/pages/RefusalMessage.h"
#include "views/spending/ConsumableItemView.h"
#include "views/store/ItemUse.h"

namespace {

/// An item that prolongs the player's VIP membership, or raises its level.
class VipItemView : public ConsumableItemView {
 public:
  Bindable<bool> MaxLevelReached;  ///< so that it would do nothing

  void Refresh() override;

 protected:
  int ConsumableCount() const override;
  PlayerOrder UseOrder() const override { return ItemUse::OrderOf(Item()->type); }
  Use HowToUse() const override;
};

/// Those of its classes that the store sells.
class VipItemListView : public ConsumableItemListView {
 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(VipItemView, MaxLevelReached)
MEMBERS(VipItemListView)

namespace {

bool RaisesLevel(Resources item) {
  return ResourceDefinition::ClassOf(item) == ResourceClasses::VipXp;
}

}  // namespace

void VipItemView::Refresh() {
  ConsumableItemView::Refresh();
  const Ref<Player>& me = PlayerState::me;
  // Stays false for items that extend the time, which are of use at the highest level too, and
  // while there is no item, player or VIP state.
  MaxLevelReached =
      Item() && RaisesLevel(Item()->type) && me && me->VipState && me->VipState->MaxLevelReached();
}

int VipItemView::ConsumableCount() const { return PlayerState::StockOf(Item()->type); }

VipItemView::Use VipItemView::HowToUse() const {
  // Captures nothing of the view: the item and the number come as arguments.
  return {kNoOwner, [](Resources item, int howMany) {
            DictionaryWithDefault<Resources, std::int32_t> items;
            items.Set(item, howMany);
            const Payment payment(items);
            PlayerState::me->ProcessTransaction(items);
            // The answer comes after this function has returned, so the handler holds its own copy
            // of the payment.
            AckHandler answered{kNoOwner, [payment](int, int status) {
                                  if (IsRefused(status)) payment.TakeBack();
                                  RefusalMessage::ShowIfRefused(status);
                                }};
            // Wraps the handler above, so the request must be given this one and not the first.
            answered = ItemUse::OrderOf(item).UntilAnswered(answered);
            RaisesLevel(item)
                ? PlayerState::Instance->RequestVipXpIncrease(item, howMany, answered)
                : PlayerState::Instance->RequestVipTimeExtension(item, howMany, answered);
          }};
}

void VipItemListView::OnEnable() {
  ConsumableItemListView::OnEnable();
  // Resources change the stock shown, the VIP state changes MaxLevelReached; each needs its own
  // event.
  Listen(PlayerState::_onUpdatePlayerResources, &VipItemListView::RefreshAllViews);
  Listen(PlayerState::_onVipStateUpdated, &VipItemListView::RefreshAllViews);
  SetItems(GetValues(GameDefinitions::Resources));
}
