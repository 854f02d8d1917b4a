#include "views/store/BoughtItems.h"

#include <algorithm>

#include "enums/GuiPageIdentifier.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

BoughtItems::BoughtItems(const std::vector<ResourceAmount>& items) {
  for (const ResourceAmount& item : items) {
    items_.push_back({item, PlayerState::StockOf(item.Type)});
  }
}

void BoughtItems::TellOfLost() const {
  StorePurchaseResultDialogParameters gained;
  for (const auto& [bought, stockBefore] : items_) {
    if (PlayerState::StockOf(bought.Type) < stockBefore + bought.Amount) continue;
    gained.ResourcesGained.push_back(bought);
  }
  if (gained.ResourcesGained.empty()) return RefusalMessage::ShowLost();
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_store_purchase_results_page, gained});
}
