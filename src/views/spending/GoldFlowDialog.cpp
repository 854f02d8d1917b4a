#include "engine/objects/Members.h"
#include "engine/values/Callback.h"
#include "enums/GuiPageIdentifier.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Tells the player what he lacks, and leads him to the gold store.
class GoldFlowDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> Missing;

  void GoToStore();
  void CancelGoldBuy();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  Callback<void()> onCancel_;
};

}  // namespace

MEMBERS(GoldFlowDialog, Missing, GoToStore, CancelGoldBuy)

void GoldFlowDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<GoldFlowDialogParameters>();
  onCancel_ = given ? given->CancelCallback : Callback<void()>();
  Missing = given ? given->Missing : std::vector<ResourceAmount>();
}

void GoldFlowDialog::GoToStore() {
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
  StoreBundleState::ShowGoldStore();
}

void GoldFlowDialog::CancelGoldBuy() {
  const Callback<void()> cancelled = std::exchange(onCancel_, {});
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
  cancelled();
}
