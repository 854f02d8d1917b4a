#include <utility>

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "engine/values/Callback.h"
#include "enums/GuiPageIdentifier.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Asks the player whether he wants something though his stores can't hold all of it.
class StoreWarnCapacityDialog : public GuiPageContent {
 public:
  void ConfirmPurchase();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  Callback<void()> onConfirmed_;
};

}  // namespace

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
