/*
 * Brings the GUI scene up on a 1280x720 screen, moves to the city map and waits until the camera
 * stands still, so a derived test starts from a settled city. Tiles are found through the current
 * map view, and buildings arrive as pushed server updates. A tap on a slot waits for the camera
 * again before the test goes on.
 */
#pragma once

#include "city/ground/CityCamera.h"
#include "city/ground/CityMapView.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

/// The player looks at his city.
class CityTest : public StateTest {
 protected:
  CityTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
    OpenCity();
  }

  void OpenCity() {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_city_map});
    EXPECT_TRUE(Until([] {
      return OverlaySystem::IsOpen(GuiPageIdentifier::s_overlay_main_menu_bar) &&
             !GlobalSpinner::BlocksTouches();
    }));
    ComeToRest();
  }
  void ComeToRest() {
    Vector3 before;
    const auto rests = [&] {
      const Vector3 now = Place();
      // While the camera moves, the exchange is skipped and `before` keeps its value. Rest
      // therefore takes a second check that finds the same place.
      return !CityCamera::Current()->IsMoving() && std::exchange(before, now) == now;
    };
    EXPECT_TRUE(Until(rests));
  }
  /// What the camera looks at.
  static Vector3 Place() { return *CityCamera::Current()->movement.Place(); }
  static CityTile& Tile(CityTiles location) { return *CityMapView::Instance->FindTile(location); }
  static CityTile::State StateOf(CityTiles location) { return Tile(location).GetState(); }
  static bool IsShown(CityTiles location) { return Tile(location).Object().ActiveSelf(); }

  void PushBuilding(Server::Entity building) {
    server.Push(Server::UpdateEntityState{.entities = {std::move(building)}});
  }
  void TapSlot(CityTiles location) {
    Tap(Tile(location).Object());
    ComeToRest();
  }
};
