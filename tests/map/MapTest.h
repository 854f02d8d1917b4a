#pragma once

#include "enums/GuiPageIdentifier.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/StateTest.h"
#include "model/bases/BaseState.h"
#include "net/SessionEvents.h"
#include "support/ContentFolder.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "views/tiles/PooledTile.h"

/// Plays with the world map, on a screen of 1280 x 720. The player's city stands at (40, 25).
class MapTest : public StateTest {
 protected:
  /// Without the panels it is the map alone that a test is about.
  explicit MapTest(bool withPanels = false) {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
    if (withPanels) return;
    for (const std::string page :
         {"s_overlay_map_tile_info", "s_dialog_teleport", "s_dialog_player_profile"}) {
      WriteContent("scenes/" + page + ".json", R"({"objects": [{"name": "page", "rect": {},
        "components": {"Canvas": {}, "CanvasGroup": {}, "GuiPage": {}}}]})");
      EXPECT_EQ(Load(page), "");
    }
    Folders::content = ContentFolder();
  }

  /// The record that an overlay or dialog is open with, once it is.
  template <class Parameters>
  const Parameters* Shown(GuiPageIdentifier page) {
    const auto isOpen = [=] {
      return OverlaySystem::IsOpen(page) || DialogSystem::CurrentlyOpenPage() == page;
    };
    EXPECT_TRUE(Until(isOpen)) << EnumName(page);
    return GuiPageLoader::GetLoadedPage(page)->Parameters().As<Parameters>();
  }

  /// With all that it shows at first.
  void OpenMap(const GuiPageParameters& view = {}) {
    bool isShown = false;
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_main_map, view},
                           {.whenShown = {kNoOwner, [&](GuiPage&) { isShown = true; }}});
    ASSERT_TRUE(Until([&] { return isShown; }));
    Frames(1);
    ASSERT_TRUE(Until([this] { return IsComplete(); }));
  }
  bool IsComplete() {
    const MapView& map = Map();
    const IntVector2 middle = map.mapCamera->Cell();
    return !GlobalSpinner::BlocksTouches() && map.tiles->Count() > 0 && map.tiles->IsComplete() &&
           map.ground->IsComplete() && MapFacts::GetTile(middle.x, middle.y);
  }

  /// The session ends, and the same player comes back.
  void BeginAnew() {
    GuiPageLoader::ReturnToLoadingPage();
    SessionEvents::_onShutdown();
    GameServer4X::Send(Server::RequestInitialData());
    ASSERT_TRUE(Until([] { return PlayerState::me && BaseState::Instance->City(); }));
  }

  static MapView& Map() { return *MapView::Instance; }
  static Handle<SimpleTileView> View(int x, int y) { return Map().tiles->At({x, y}); }
  static IntVector2 Middle() { return Map().mapCamera->Cell(); }
  /// Where the player sees the middle of a cell.
  static Vector2 OnScreen(int x, int y) {
    return Map().mapCamera->Camera->WorldToScreen(Grid::GridReferenceToPosition(x, y)).XY();
  }
  void TapCell(int x, int y) {
    // While a page is being loaded, the player can touch nothing.
    EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
    finger.Down(OnScreen(x, y));
    Frames(1);
    finger.Up();
    Frames(3);
  }
};
