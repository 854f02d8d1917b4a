/*
 * Notes the stock of the price and of each item at construction, so that TellOfLost can later
 * compare it with the stock of that moment and tell a fulfilled order from a lost one.
 */
#include "views/store/BoughtItems.h"

#include <algorithm>

#include "enums/GuiPageIdentifier.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

BoughtItems::BoughtItems(const std::vector<ResourceAmount>& items, const ResourceAmount& price)
    : price_{price, PlayerState::StockOf(price.Type)} {
  for (const ResourceAmount& item : items) {
    items_.push_back({item, PlayerState::StockOf(item.Type)});
  }
}

void BoughtItems::TellOfLost() const {
  // Wood and the like also grow by themselves.
  const bool isPaid =
      price_.amount.Amount == 0 || PlayerState::StockOf(price_.amount.Type) < price_.stockBefore;
  if (!isPaid) return RefusalMessage::ShowLost();
  StorePurchaseResultDialogParameters gained;
  for (const auto& [bought, stockBefore] : items_) {
    // With 3 held before and 5 bought, at least 8 must be there now for the item to be shown.
    if (PlayerState::StockOf(bought.Type) < stockBefore + bought.Amount) continue;
    gained.ResourcesGained.push_back(bought);
  }
  if (gained.ResourcesGained.empty()) return RefusalMessage::ShowLost();
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_store_purchase_results_page, gained});
}
