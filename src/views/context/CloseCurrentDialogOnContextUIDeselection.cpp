#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "views/context/ContextUIManager.h"

namespace {

/// On a dialog about the selected building or place: it closes when the selection ends.
class CloseCurrentDialogOnContextUIDeselection : public Component {
 protected:
  void OnEnable() override {
    Listen(ContextUIManager::ContextUIDeselected, [this] {
      DialogSystem::CloseCurrentPage(Object().GetInParents<GuiPage>()->Identifier());
    });
  }
};
MEMBERS(CloseCurrentDialogOnContextUIDeselection)

}  // namespace
