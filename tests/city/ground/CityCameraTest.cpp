#include "city/ground/CityCamera.h"

#include "city/ground/CityTest.h"
#include "engine/widgets/CanvasGroup.h"
#include "model/entities/CityFacts.h"
#include "ui/pages/OverlaySystem.h"
#include "views/context/ContextUIManager.h"

namespace {

using enum CityTiles;
using enum GuiPageIdentifier;

class CityCameraTest : public CityTest {
 protected:
  static CityTiles Selected() {
    const Handle<SceneObject>& selected = ContextUIManager::Instance->Selected();
    return selected ? selected->Get<CityTile>()->location : CityTiles();
  }

  /// How far the camera goes when a finger goes some way, at first a hundred pixels to the right.
  float DragFrom(Vector2 at, Vector2 way = {100, 0}) {
    const float before = Place().x;
    finger.Down(at);
    Frames(2);
    for (int i = 1; i <= 5; ++i) {
      finger.Move(at + way * (float(i) / 5));
      Frames(1);
    }
    const float gone = before - Place().x;
    Frames(30);  // so that the ground stays where the finger leaves it
    finger.Up();
    ComeToRest();
    return gone;
  }
};

TEST_F(CityCameraTest, TheGroundFollowsTheFingerAlsoWhereBuildingsStand) {
  EXPECT_GT(DragFrom(On(Tile(Castle).Object())), 0.5f);
  EXPECT_EQ(Selected(), CityTiles()) << "it was no tap";
  EXPECT_EQ(DragFrom(On("strip/army")), 0);
}

TEST_F(CityCameraTest, WhatFloatsOverTheCityKeepsClearOfButtons) {
  EXPECT_TRUE(Until([] { return bool(Tile(Castle).Signs.Level().Object()); }));
  const Handle<SceneObject> level = Tile(Castle).Signs.Level().Object();
  const auto seen = [&] {
    Frames(100);
    return level->Get<CanvasGroup>()->opacity;
  };
  EXPECT_EQ(seen(), 1);
  const Vector2 way = On("gifts") - On(*level);
  DragFrom({640, 360}, way);
  EXPECT_EQ(seen(), 0);
  DragFrom({200, 360}, way * -1);
  EXPECT_EQ(seen(), 1);
}

TEST_F(CityCameraTest, TheCityStandsAsItWasLeft) {
  DragFrom({640, 500});
  TapSlot(Plot24);
  EXPECT_EQ(Selected(), Plot24);
  const Vector3 place = Place();
  MenuSystem::MoveToPage({s_menu_player_inventory});
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  EXPECT_FALSE(OverlaySystem::IsWanted(s_overlay_city_context_menu));
  MenuSystem::MoveToPage({s_menu_city_map});
  EXPECT_TRUE(Until([] { return bool(CityCamera::Current()); }));
  Frames(30);
  EXPECT_EQ(Place(), place);
}

TEST_F(CityCameraTest, ABookmarkLeadsToItsBuilding) {
  const auto leadTo = [this](CityTiles slot) {
    MenuSystem::MoveToPage({s_menu_city_map, CityPageParameters{slot}});
    return Until([=] { return CityCamera::Current() && CityFacts::IsInView(slot); });
  };
  EXPECT_TRUE(leadTo(Plot24)) << "while the city is shown";
  EXPECT_EQ(Selected(), Plot24);
  MenuSystem::MoveToPage({s_menu_player_inventory});
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  EXPECT_TRUE(leadTo(Castle));
  EXPECT_EQ(Selected(), Castle);
}

TEST_F(CityCameraTest, AQuestLeadsFromOneBuildingToAnother) {
  TapSlot(Plot24);
  EXPECT_TRUE(CityFacts::SelectTile(Castle, Entities::None));
  EXPECT_TRUE(Until([] { return CityFacts::IsInView(Castle); }));
  EXPECT_EQ(Selected(), Castle);
  EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_city_context_menu));
}

}  // namespace
