#include "views/store/StorePurchaseResultDialog.h"

#include "engine/objects/Members.h"
#include "model/cards/CardInventoryState.h"
#include "model/store/StoreDialogParameters.h"

MEMBERS(StorePurchaseResultDialog, ResourcesGained, CardsGained, RealMoneyIAP)

void StorePurchaseResultDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<StorePurchaseResultDialogParameters>();
  if (!shown) return;
  RealMoneyIAP = shown->Source == StorePurchaseResultDialogParameters::From::RealMoney;
  ResourcesGained = shown->ResourcesGained;
  CardsGained = CardInventoryState::Instance->GetCards(shown->CardIds);
}
