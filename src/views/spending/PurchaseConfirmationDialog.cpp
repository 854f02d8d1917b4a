/*
 * Asks for consent to a purchase and stores whether to ask again. OnShow fills the page and
 * reports it to telemetry, Confirm passes the kept callback on and closes the page, and OnHide
 * writes the toggle back to the settings, confirmed or not.
 */
#include "core/CoroutineUtils.h"
#include "definitions/ResourceAmount.h"
#include "diagnostics/telemetry/Analytics.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Toggle.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/store/SpendGate.h"
#include "saving/PropertyStore.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/settings/GraphicsSettingManager.h"

namespace {

/// Asks before gold or tickets are spent, until the player wants to be asked no more.
class PurchaseConfirmationDialog : public GuiPageContent {
 public:
  // The leading colons name the global type, which the member of the same name hides inside this
  // class.
  Bindable<::ResourceAmount> ResourceAmount;
  Bindable<std::string> PurchaseName;
  Handle<Toggle> doNotReshow;  ///< counts when the dialog closes, whatever the answer

  void Confirm();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  Callback<void()> onConfirmed_;
};

}  // namespace

MEMBERS(PurchaseConfirmationDialog, ResourceAmount, PurchaseName, doNotReshow, Confirm)

void PurchaseConfirmationDialog::OnShow(const GuiPageParameters& parameters) {
  // Toggle and setting are opposites: a ticked toggle means that the warning is off. OnHide turns
  // the value round again.
  doNotReshow->on = !GraphicsSettingManager::Instance->EnableGoldPurchaseWarning;
  const auto* purchase = parameters.As<PurchaseConfirmationDialogParameters>();
  // Replaced even when no parameters came, so that Confirm cannot run the callback of an earlier
  // purchase.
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
  // Written, reported and saved at each hide, even if the toggle was not touched.
  GraphicsSettingManager::Instance->EnableGoldPurchaseWarning = asksAgain;
  VNPlugin::TelemetryParams told;
  told.Add("enabled", asksAgain);
  VNPlugin::Analytics::SendTelemetryEvent("purchaseConfirmWarning", told);
  PropertyStore::Save();
}

void PurchaseConfirmationDialog::Confirm() {
  // Whoever presses twice pays once.
  CoroutineUtils::OnNextFrame(std::exchange(onConfirmed_, {}));
  // The callback waits for the next frame, so this close is asked for before the purchase can open
  // a page of its own.
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_purchase_confirm);
}
