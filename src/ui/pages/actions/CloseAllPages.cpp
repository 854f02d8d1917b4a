#include "ui/pages/actions/CloseAllPages.h"

#include "engine/objects/Members.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(CloseAllPages, type)

void CloseAllPages::OnClick() {
  switch (type) {
    case PageType::Menu:
      return MenuSystem::CloseAllPages();
    case PageType::Dialog:
      return DialogSystem::CloseAllPages();
    case PageType::Overlay:
      return OverlaySystem::HideAllPages();
  }
}
