#include "city/ground/CityCamera.h"

#include "city/ground/CityTest.h"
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

  /// How far the camera goes when a finger goes a hundred pixels to the right.
  float DragFrom(Vector2 at) {
    const float before = Place().x;
    finger.Down(at);
    Frames(2);
    for (int i = 1; i <= 5; ++i) {
      finger.Move(at + Vector2{20.0f * float(i), 0});
      Frames(1);
    }
    const float way = before - Place().x;
    finger.Up();
    ComeToRest();
    return way;
  }
};

TEST_F(CityCameraTest, TheGroundFollowsTheFingerAlsoWhereBuildingsStand) {
  EXPECT_GT(DragFrom(On(Tile(Castle).Object())), 0.5f);
  EXPECT_EQ(Selected(), CityTiles()) << "it was no tap";
  EXPECT_EQ(DragFrom(On("strip/army")), 0);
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

TEST_F(CityCameraTest, AQuestLeadsFromOneBuildingToAnother) {
  TapSlot(Plot24);
  EXPECT_TRUE(CityFacts::SelectTile(Castle, Entities::None));
  EXPECT_TRUE(Until([] { return CityFacts::IsInView(Castle); }));
  EXPECT_EQ(Selected(), Castle);
  EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_city_context_menu));
}

}  // namespace
