#include "client/Pages.h"

#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

bool Pages::IsPage(const std::string& scene) {
  return scene.starts_with("s_menu_") || scene.starts_with("s_dialog_") ||
         scene.starts_with("s_overlay_");
}

void Pages::Open(const std::string& scene) {
  const GuiPageIdentifier page = GuiList::SceneNameToIdentifier(scene);
  switch (GuiList::SceneNameToPageType(scene)) {
    case PageType::Menu:
      return MenuSystem::MoveToPage({page});
    case PageType::Dialog:
      return DialogSystem::ShowPage({page});
    case PageType::Overlay:
      return OverlaySystem::ShowPage({page});
  }
}
