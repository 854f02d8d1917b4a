#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "map/bases/ArkView.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/BaseState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// One of the player's arks: what it does, and how it is called home. It closes when the ark is
/// gone.
class ArkInfoDialog : public GuiPageContent {
 public:
  Handle<ArkView> ark;

 protected:
  void OnEnable() override {
    ListenWhileOpen(BaseState::_onUpdateBaseStates, &ArkInfoDialog::Follow);
  }
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<ArkInfoDialogParameters>();
    if (opened) ark->SetItem(opened->Ark);
    Follow();
  }

 private:
  void Follow() {
    if (!ark->Item()) return;
    const Ref<Base> now = BaseState::Instance->GetBase(ark->Item()->ServerId);
    if (!now) DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_ark_info});
    if (now != ark->Item()) ark->SetItem(now);
  }
};
MEMBERS(ArkInfoDialog, ark)

}  // namespace
