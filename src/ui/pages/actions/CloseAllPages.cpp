/*
 * Passes a press on to the system that keeps the chosen type of page.
 */
#include "engine/objects/Members.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

/// Closes all pages of one type. The system's own messages stay.
class CloseAllPages : public ButtonHandler {
 public:
  PageType type = PageType::Dialog;

  void OnClick() override;
};

}  // namespace

MEMBERS(CloseAllPages, type)

void CloseAllPages::OnClick() {
  // There is no default, so that a compiler can warn when PageType gains a value that has no case
  // here. A new type needs its own system call.
  switch (type) {
    case PageType::Menu:
      return MenuSystem::CloseAllPages();
    case PageType::Dialog:
      return DialogSystem::CloseAllPages();
    case PageType::Overlay:
      return OverlaySystem::HideAllPages();
  }
}
