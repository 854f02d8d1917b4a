#include "engine/input/EventSystem.h"
#include "engine/input/PointerHandlers.h"
#include "engine/objects/Members.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

namespace {

/// Closes its dialog at a tap, where the back key would: it stands on the shade around the dialog.
class CloseDialogBeside : public Component, public PointerClickHandler {
 public:
  void OnPointerClick(PointerEventData& data) override {
    const float moved = (data.position - data.pressPosition).Length();
    const bool isTap = moved <= float(EventSystem::current->dragThreshold);
    if (!isTap || !DialogSystem::CanUseBackButton()) return;
    DialogSystem::CloseCurrentPage(Object().GetInParents<GuiPage>()->Identifier());
  }
};
MEMBERS(CloseDialogBeside)

}  // namespace
