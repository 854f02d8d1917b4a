#include "views/store/StoreWarnCapacityDialog.h"

#include <utility>

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(StoreWarnCapacityDialog, ConfirmPurchase)

void StoreWarnCapacityDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<StoreWarnCapacityDialogParameters>();
  onConfirmed_ = given ? given->ConfirmPurchase : Callback<void()>();
}

void StoreWarnCapacityDialog::ConfirmPurchase() {
  // Whoever presses twice pays once.
  CoroutineUtils::OnNextFrame(std::exchange(onConfirmed_, {}));
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_store_warn_capacity);
}
