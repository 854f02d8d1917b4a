/*
 * Moves the player between city and world map and keeps the bar's links up to date. Page changes
 * reach OnPageChanged, which remembers the last page to work out where the first button leads. The
 * drawer's state runs one way: methods ask menuDragHandler to open or close, and its events then
 * set the static MoreMenuVisible, which others can listen to.
 */
#include "views/menu/MainMenuBar.h"

#include "definitions/GameDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "model/bases/BaseState.h"
#include "model/entities/CityFacts.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "session/pages/AccountManagementPage.h"
#include "ui/cameras/GameCamera.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TypePageParameters.h"
#include "ui/widgets/MenuDragHandler.h"
#include "views/context/ContextUIManager.h"

MEMBERS(MainMenuBar, expandingChat, menuDragHandler, AuctionIsEnabled, ArenaIsEnabled, LeadsToCity,
        MoveToMainMap, MoveToCityMap, OpenAccountPage, ToggleMoreMenu, CloseMoreMenu)

Global<Event<GuiPageIdentifier>> MainMenuBar::OnMenuChange;
Global<Bindable<bool>> MainMenuBar::MoreMenuVisible;

using enum GuiPageIdentifier;

namespace {

void MoveTo(GuiPageIdentifier page) {
  // Flattens the page stack, so pages opened before don't pile up under the map. Listeners of
  // OnMenuChange are told after the move was requested.
  MenuSystem::MoveToPage({page}, {.flattenStack = true});
  MainMenuBar::OnMenuChange(page);
}

}  // namespace

void MainMenuBar::OnCreate() {
  menuDragHandler->onOpened += {this, [this] {
                                  // The links are refreshed before the drawer is reported open, so
                                  // listeners find them current.
                                  ShowLinks();
                                  MoreMenuVisible = true;
                                }};
  menuDragHandler->onClosed += {this, [] { MoreMenuVisible = false; }};
}

void MainMenuBar::OnEnable() {
  // Also while it is hidden: it leads back to where the player came from.
  Listen(MenuSystem::OnPageChanged, &MainMenuBar::OnPageChanged);
  ListenWhileOpen(DialogSystem::OnSystemOpened,
                  &MainMenuBar::CloseMoreMenu);  // something in it was chosen
  // The listener reports only later changes; the page that is already open has to be taken in by
  // hand.
  OnPageChanged(MenuSystem::CurrentlyOpenPage());
}

void MainMenuBar::OnShow(const GuiPageParameters& parameters) {
  const auto* showsChat = parameters.As<BooleanPageParameters>();
  // The chat is hidden only by an explicit false. Other or empty parameters show it, which is how
  // OnReset brings it back.
  if (expandingChat) expandingChat->SetActive(!showsChat || showsChat->value);
}

/// The city knows of the arena only while it is there.
void MainMenuBar::ShowLinks() {
  AuctionIsEnabled = GameDefinitions::GlobalSettingAsInt(GlobalSettings::AuctionEnabled) == 1;
  const std::vector<CityTiles> arenas = CityFacts::TilesOf(Entities::Arena);
  // Without an arena tile the last known value stays.
  if (!arenas.empty()) ArenaIsEnabled = !CityFacts::IsLocked(arenas.front());
}

void MainMenuBar::OnPageChanged(GuiPageIdentifier page) {
  ShowLinks();
  const auto isWorld = [](GuiPageIdentifier one) {
    return one == s_menu_city_map || one == s_menu_main_map;
  };
  // From the city map to a page, LeadsToCity becomes true; on to a second page neither branch
  // applies and it stays true. On the world map it is true as well, and on the city map false.
  if (isWorld(page)) {
    LeadsToCity = page == s_menu_main_map;
  } else if (isWorld(lastOpenPage_)) {
    LeadsToCity = lastOpenPage_ == s_menu_city_map;
  }
  lastOpenPage_ = page;
}

void MainMenuBar::MoveToMainMap() {
  const Ref<Base>& city = BaseState::Instance->City();
  if (!city) return VNOutput::LogError("City is null!");
  // The first press changes the page; only a press on the map itself moves the view to the city.
  if (MenuSystem::CurrentlyOpenPage() != s_menu_main_map) return MoveTo(s_menu_main_map);
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = city->Location, .TeleportType = *MapFacts::InTeleportType});
}

void MainMenuBar::MoveToCityMap() {
  if (MenuSystem::CurrentlyOpenPage() != s_menu_city_map) return MoveTo(s_menu_city_map);
  const std::vector<CityTiles> castles = CityFacts::TilesOf(Entities::Castle);
  const Handle<GameCamera>& camera = GameCamera::current;
  // While the camera moves, the press is ignored.
  if (castles.empty() || !camera || camera->IsMoving()) return;
  // With the castle already in view, the selection and open dialogs are left alone.
  if (CityFacts::IsInView(castles.front())) return;
  ContextUIManager::Instance->ClearSelection();
  DialogSystem::CloseAllPages();
  CityFacts::SelectTile(castles.front(), Entities::None);
}

void MainMenuBar::OpenAccountPage() {
  DialogSystem::CloseCurrentPage();
  const bool isFull = AuthenticationManager::Instance->AccountType == Server::AccountType::Full;
  MenuSystem::MoveToPage(
      isFull ? GuiPageData{s_menu_account_management, AccountManagementPageParameters()}
             : GuiPageData{s_menu_guest_login});
}

void MainMenuBar::ToggleMoreMenu() { menuDragHandler->SetDrawerOpen(!*MoreMenuVisible); }

void MainMenuBar::CloseMoreMenu() {
  // Called on hiding and whenever a dialog opens, so it leaves a closed drawer untouched.
  if (*MoreMenuVisible) menuDragHandler->SetDrawerOpen(false);
}
