#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "tutorial/FTUEManager.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/OverlaySystem.h"

namespace {

/// Keeps dialogs and overlays closed from now on, or lets them open again; without a list, all that
/// anybody keeps closed.
class FTUESuppressGuiPages : public Component {
 public:
  std::vector<GuiPageIdentifier> pagesToSuppress;
  bool unsuppressPages = false;

 protected:
  void OnEnable() override { StartTask(Act()); }

 private:
  Task Act() {
    co_await FTUEManager::WaitOnInstance();
    if (unsuppressPages && pagesToSuppress.empty()) {
      DialogSystem::UnsuppressPages();
      OverlaySystem::UnsuppressPages();
    } else {
      FTUEManager::Instance->SuppressGuiPages(pagesToSuppress, !unsuppressPages);
    }
  }
};
MEMBERS(FTUESuppressGuiPages, pagesToSuppress, unsuppressPages)

}  // namespace
