#include "views/spending/PurchaseConfirmationDialog.h"

#include "core/CoroutineUtils.h"
#include "diagnostics/telemetry/Analytics.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Toggle.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/store/SpendGate.h"
#include "saving/PropertyStore.h"
#include "ui/pages/DialogSystem.h"
#include "ui/settings/GraphicsSettingManager.h"

MEMBERS(PurchaseConfirmationDialog, ResourceAmount, PurchaseName, doNotReshow, Confirm)

void PurchaseConfirmationDialog::OnShow(const GuiPageParameters& parameters) {
  doNotReshow->on = !GraphicsSettingManager::Instance->EnableGoldPurchaseWarning;
  const auto* purchase = parameters.As<PurchaseConfirmationDialogParameters>();
  onConfirmed_ = purchase ? purchase->Callback : ::Callback<void()>();
  if (!purchase) return;
  ResourceAmount = purchase->ResourceAmount;
  PurchaseName = purchase->PurchaseName;
  VNPlugin::TelemetryParams told;
  told.Add("purchaseName", purchase->PurchaseName);
  told.Add("resourceType", purchase->ResourceAmount.Type);
  told.Add("amount", purchase->ResourceAmount.Amount);
  VNPlugin::Analytics::SendTelemetryEvent("purchaseConfirmShown", told);
}

void PurchaseConfirmationDialog::OnHide(const GuiPageParameters&) {
  const bool asksAgain = !doNotReshow->on;
  GraphicsSettingManager::Instance->EnableGoldPurchaseWarning = asksAgain;
  VNPlugin::TelemetryParams told;
  told.Add("enabled", asksAgain);
  VNPlugin::Analytics::SendTelemetryEvent("purchaseConfirmWarning", told);
  PropertyStore::Save();
}

void PurchaseConfirmationDialog::Confirm() {
  // Whoever presses twice pays once.
  CoroutineUtils::OnNextFrame(std::exchange(onConfirmed_, {}));
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_purchase_confirm);
}
