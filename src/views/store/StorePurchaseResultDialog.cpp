#include "views/store/StorePurchaseResultDialog.h"

#include "engine/objects/Members.h"
#include "model/store/StoreDialogParameters.h"

MEMBERS(StorePurchaseResultDialog, ResourcesGained, NoPurchase, RealMoneyIAP)

void StorePurchaseResultDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<StorePurchaseResultDialogParameters>();
  if (!shown) return;
  using enum StorePurchaseResultDialogParameters::From;
  NoPurchase = shown->Source == Items;
  RealMoneyIAP = shown->Source == RealMoney;
  ResourcesGained = shown->ResourcesGained;
}

void StorePurchaseResultDialog::OnHide(const GuiPageParameters&) {
  ResourcesGained = std::vector<ResourceAmount>();
}
