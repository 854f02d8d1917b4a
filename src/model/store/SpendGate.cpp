/*
 * Compares costs with the player's stock and decides how a paid action goes on.
 * CanAffordOrPromptForGold ends in one of three ways: the dialog for what he can't afford, a
 * question before he spends something valuable, or the action itself at once. The dialogs open a
 * frame later, so the caller has returned by then.
 */
#include "model/store/SpendGate.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/settings/GraphicsSettingManager.h"

namespace {

bool IsWarnedOf(const ResourceAmount& cost) {
  using enum Resources;
  static constexpr Resources kWarned[] = {CrystalTickets, DebrisTickets,   Gold,
                                          Pack2Tickets,   Pack3Tickets,    Pack4Tickets,
                                          RareTickets,    SuperRareTickets};
  // A cost of 0 needs no question, whatever its type.
  return cost.Amount > 0 && std::ranges::count(kWarned, cost.Type) > 0;
}

void ShowNext(const GuiPageData& page) {
  // The page is captured by value, because the lambda runs after the caller's page is gone.
  CoroutineUtils::OnNextFrame({kNoOwner, [=] { DialogSystem::ShowPage(page); }});
}

}  // namespace

bool SpendGate::CanAfford(std::span<const ResourceAmount> costs) {
  // Each cost is held against the whole stock by itself, without adding up entries of the same
  // type. An empty list is affordable.
  return std::ranges::all_of(costs, [](const ResourceAmount& cost) {
    return PlayerState::StockOf(cost.Type) >= cost.Amount;
  });
}

std::vector<ResourceAmount> SpendGate::MissingOf(std::span<const ResourceAmount> costs) {
  std::vector<ResourceAmount> missing;
  for (const ResourceAmount& cost : costs) {
    const int stock = PlayerState::StockOf(cost.Type);
    // Only the shortfall is listed: a cost of 100 with 30 in stock leaves 70.
    if (stock < cost.Amount) missing.push_back(cost - stock);
  }
  return missing;
}

void SpendGate::CanAffordOrPromptForGold(const std::vector<ResourceAmount>& costs,
                                         const std::string& purchaseName,
                                         Callback<void()> onSuccess, Callback<void()> onCancel) {
  using enum GuiPageIdentifier;
  if (!CanAfford(costs)) {
    // Only this dialog gets onCancel; onSuccess is dropped here.
    return ShowNext({s_dialog_cannot_afford, GoldFlowDialogParameters{costs, std::move(onCancel)}});
  }
  // The question shows the first such cost only, even if there are more.
  const auto warned = std::ranges::find_if(costs, &IsWarnedOf);
  const Handle<GraphicsSettingManager> settings = GraphicsSettingManager::Instance;
  // Without settings the player is asked, as if the warning were on.
  const bool asks = !settings || settings->EnableGoldPurchaseWarning;
  // Runs before this method returns, whereas after a question it is left to the dialog.
  if (!asks || warned == costs.end()) return onSuccess();
  ShowNext({s_dialog_purchase_confirm,
            PurchaseConfirmationDialogParameters{*warned, purchaseName, std::move(onSuccess)}});
}
