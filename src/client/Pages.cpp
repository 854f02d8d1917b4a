#include "client/Pages.h"

#include "enums/GuiPageIdentifier.h"
#include "enums/Tasks.h"
#include "model/map/Tile.h"
#include "model/squads/SquadSelectDialogParameters.h"
#include "model/squads/SquadState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

namespace {

/// What some pages must be told, so that there is something to see: of the local world.
GuiPageParameters ParametersFor(GuiPageIdentifier page) {
  switch (page) {
    case GuiPageIdentifier::s_dialog_squad_overview:
      return SquadOverviewDialogParameters{SquadState::Instance->Squads["s1"], "s1"};
    case GuiPageIdentifier::s_dialog_squad_selection:
      return SquadSelectDialogParameters{.TaskType = Tasks::Attack,
                                         .TileData = New<Tile>(50, 25, nullptr)};
    default:
      return {};
  }
}

}  // namespace

bool Pages::IsPage(const std::string& scene) {
  return scene.starts_with("s_menu_") || scene.starts_with("s_dialog_") ||
         scene.starts_with("s_overlay_");
}

void Pages::Open(const std::string& scene) {
  const GuiPageIdentifier page = GuiList::SceneNameToIdentifier(scene);
  const GuiPageData data{page, ParametersFor(page)};
  switch (GuiList::SceneNameToPageType(scene)) {
    case PageType::Menu:
      return MenuSystem::MoveToPage(data);
    case PageType::Dialog:
      return DialogSystem::ShowPage(data);
    case PageType::Overlay:
      return OverlaySystem::ShowPage(data);
  }
}
