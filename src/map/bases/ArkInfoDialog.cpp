#include "engine/objects/Members.h"
#include "map/bases/ArkView.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// One of the player's arks: what it does, and how it is called home.
class ArkInfoDialog : public GuiPageContent {
 public:
  Handle<ArkView> ark;

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<ArkInfoDialogParameters>();
    if (opened) ark->SetItem(opened->Ark);
  }
};
MEMBERS(ArkInfoDialog, ark)

}  // namespace
