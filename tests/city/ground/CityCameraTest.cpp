/*
 * Moves the city camera with one finger, with two, and through selections, bookmarks and page
 * changes, and checks where it ends and what is selected. DragFrom() and Pinch() play gestures
 * frame by frame and wait for rest, so that the next check sees a settled view. Other tests read
 * the opacity of the signs that float over the buildings, which depends on the camera, on buttons
 * and on other signs.
 */
#include "city/ground/CityCamera.h"

#include "city/alerts/CommanderNotification.h"
#include "city/alerts/TradeResourcesAlert.h"
#include "city/ground/CityTest.h"
#include "engine/widgets/CanvasGroup.h"
#include "model/entities/CityFacts.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "views/context/ContextUIManager.h"

namespace {

using enum CityTiles;
using enum GuiPageIdentifier;

class CityCameraTest : public CityTest {
 protected:
  // Gives the default CityTiles when nothing is selected, which the tests compare with to show
  // that a gesture was no tap.
  static CityTiles Selected() {
    const Handle<SceneObject>& selected = ContextUIManager::Instance->Selected();
    return selected ? selected->Get<CityTile>()->location : CityTiles();
  }

  /// How far the camera goes when a finger goes some way, at first a hundred pixels to the right.
  float DragFrom(Vector2 at, Vector2 way = {100, 0}) {
    // The distance is the old x minus the new one, so it is positive when the finger goes right
    // and the camera left. It is taken while the finger is still down, so movement after the
    // release does not count.
    const float before = Place().x;
    finger.Down(at);
    Frames(2);
    for (int i = 1; i <= 5; ++i) {
      // The way is split into five steps with a frame after each, 20, 40, 60, 80 and 100 pixels
      // for the default, so that it is seen as a drag and not as one jump.
      finger.Move(at + way * (float(i) / 5));
      Frames(1);
    }
    const float gone = before - Place().x;
    Frames(30);  // so that the ground stays where the finger leaves it
    finger.Up();
    ComeToRest();
    return gone;
  }

  /// Two fingers go from one distance to another, in pixels.
  void Pinch(float from, float to) {
    Finger other{1};
    // Both fingers act before the frame passes, so the camera sees them together. Each lies half
    // the distance from x = 640: at 100 pixels they are at 590 and 690, so the middle stays in
    // place.
    const auto reach = [&](void (Finger::*go)(Vector2), float distance) {
      (finger.*go)({640 - distance / 2, 300});
      (other.*go)({640 + distance / 2, 300});
      Frames(1);
    };
    reach(&Finger::Down, from);
    for (int i = 1; i <= 5; ++i) reach(&Finger::Move, from + (to - from) * float(i) / 5);
    finger.Up();
    other.Up();
    ComeToRest();
  }
};

TEST_F(CityCameraTest, TheGroundFollowsTheFingerAlsoWhereBuildingsStand) {
  EXPECT_GT(DragFrom(On(Tile(Castle).Object())), 0.5f);
  EXPECT_EQ(Selected(), CityTiles()) << "it was no tap";
  // A finger that goes down on the strip belongs to the strip, so exactly no movement is expected.
  EXPECT_EQ(DragFrom(On("strip/army")), 0);
}

TEST_F(CityCameraTest, TheCityStaysInSightHoweverFarItIsDragged) {
  // Six drags of 700 pixels to the left push the camera towards greater x, far enough to meet the
  // limit.
  for (int i = 0; i < 6; ++i) DragFrom({900, 300}, {-700, 0});
  EXPECT_LT(Place().x, 16) << "half of what the ground is wide";
}

TEST_F(CityCameraTest, OnePinchLeadsOutAgainFromVeryNear) {
  const auto seen = [] { return CityCamera::Current()->Camera->orthographicSize; };
  // Four pinches in a row go as near as the camera allows. If the surplus were added up beyond the
  // limit, the one pinch back would first have to use it up and would show nothing. A larger
  // orthographic size means that more of the city is seen.
  for (int i = 0; i < 4; ++i) Pinch(100, 500);
  const float near = seen();
  Pinch(500, 100);
  EXPECT_GT(seen(), near * 1.05f);
}

TEST_F(CityCameraTest, APinchLeavesItOnItsWayToABuilding) {
  Tile(Plot12).SetCameraPosition(true);
  // A few frames let the movement begin but not end, and the assertion makes sure that the pinch
  // really falls in the middle of it.
  Frames(4);
  ASSERT_TRUE(CityCamera::Current()->MoveToTarget());
  Pinch(100, 140);
  EXPECT_TRUE(CityFacts::IsInView(Plot12));
}

TEST_F(CityCameraTest, WhatFloatsOverTheCityKeepsClearOfButtons) {
  EXPECT_TRUE(Until([] { return bool(Tile(Castle).Signs.Level().Object()); }));
  const Handle<SceneObject> level = Tile(Castle).Signs.Level().Object();
  // The sign fades gradually, so the opacity is read after enough frames for the fade to finish.
  const auto seen = [&] {
    Frames(100);
    return level->Get<CanvasGroup>()->opacity;
  };
  EXPECT_EQ(seen(), 1);
  DialogSystem::ShowPage({s_dialog_city_entrenchment});
  EXPECT_EQ(seen(), 1) << "it would come back later than the dialog goes";
  DialogSystem::CloseCurrentPage();
  Frames(30);
  // This is the way on the screen from the sign to the "gifts" button. Dragging the ground by it
  // brings the sign under the button, and dragging by the opposite way brings it out again.
  const Vector2 way = On("gifts") - On(*level);
  DragFrom({640, 360}, way);
  EXPECT_EQ(seen(), 0);
  DragFrom({200, 360}, way * -1);
  EXPECT_EQ(seen(), 1);
}

TEST_F(CityCameraTest, SignsDoNotLieOnEachOther) {
  const auto levelOf = [](CityTiles location) { return Tile(location).Signs.Level().Object(); };
  const CityTiles home = EntityState::Instance->EntitiesById["c2"]->Location;
  ASSERT_TRUE(Until([&] { return levelOf(Castle) && levelOf(home); }));
  // One sign is laid exactly on the other, so that they are sure to overlap whatever the layout of
  // the city.
  levelOf(home)->GetTransform().SetPosition(levelOf(Castle)->GetTransform().Position());
  const auto opacity = [&](CityTiles location) {
    return levelOf(location)->Get<CanvasGroup>()->opacity;
  };
  Frames(100);
  // The sum leaves open which of the two gives way: with one hidden and one fully shown it is 1,
  // while both shown would give 2 and both hidden 0.
  EXPECT_EQ(opacity(Castle) + opacity(home), 1);
}

TEST_F(CityCameraTest, WhatNobodySeesOfASignHidesNoOther) {
  // Goods from the alliance wait beside it, ready to fly to their counters.
  const auto trade = [] {
    const auto all = Scenes::FindAll<TradeResourcesAlert>(SceneObject::Inactive::Skipped);
    return !all.empty() && all.front()->CanActivate;
  };
  Server::Entity academy = EntityState::Instance->EntitiesById["c5"]->ToMessage();
  // The running upgrade gives the academy a sign to look at. The entity is taken from the present
  // state, so the rest of it stays the same.
  academy.upgrades = {{.id = "u", .startTime = In(0), .endTime = In(100), .level = 3}};
  PushBuilding(academy);
  const BuildingSigns& signs = Tile(academy.location.front()).Signs;
  // Both have to be there before the opacity says anything: without the goods waiting, there would
  // be nothing that could wrongly hide the sign.
  ASSERT_TRUE(Until([&] { return signs.Level().Object() && trade(); }));
  Frames(100);
  EXPECT_EQ(signs.Level().Object()->Get<CanvasGroup>()->opacity, 1);
}

TEST_F(CityCameraTest, ACloserLookLeadsThereAndBack) {
  const auto seen = [] { return CityCamera::Current()->Camera->orthographicSize; };
  TapSlot(Plot24);
  const CanvasGroup& deeds = The<CanvasGroup>("deeds");
  const CanvasGroup& signs = The<CanvasGroup>("signs");
  // The size before the first closer look is the measure for each way back, which must reach
  // exactly this value.
  const float before = seen();
  const auto look = [&] {
    Tap("nearer");
    ComeToRest();
    EXPECT_LT(seen(), before * 0.7f);
    EXPECT_EQ(deeds.opacity, 0);
    EXPECT_EQ(signs.opacity, 0) << "they would cover it";
  };
  // The trace adds the way out to any failure, since the same three checks run for four of them.
  const auto expectEnd = [&](const char* how) {
    SCOPED_TRACE(how);
    ComeToRest();
    EXPECT_EQ(seen(), before);
    EXPECT_EQ(deeds.opacity, 1);
    EXPECT_EQ(signs.opacity, 1);
  };
  look();
  Tap("farther");
  expectEnd("back to the building");
  EXPECT_EQ(Selected(), Plot24);
  // Each way out is tried from a new closer look, because the one before it has already led back.
  look();
  Hit(Key::Back);
  expectEnd("the back key");
  look();
  CityFacts::SelectTile(Castle, Entities::None);
  expectEnd("another one is selected");
  look();
  ContextUIManager::Instance->ClearSelection();
  expectEnd("none is selected");
}

TEST_F(CityCameraTest, ATapOnASignSelectsItsBuilding) {
  const auto signs = [] {
    return Scenes::FindAll<CommanderNotification>(SceneObject::Inactive::Skipped);
  };
  ASSERT_TRUE(Until([&] { return !signs().empty() && signs().front()->NumAffordableCommanders; }));
  Frames(100);
  // The location is noted before the tap, since the sign may change or go once it has been
  // touched.
  const CityTiles lodge = signs().front()->Building.Value()->Location;
  Tap(signs().front()->Object());
  ComeToRest();
  EXPECT_EQ(Selected(), lodge);
}

TEST_F(CityCameraTest, TheCityStandsAsItWasLeft) {
  // Moves the camera away from where it first stood, so that coming back to the starting place
  // would not pass for coming back to where it was left.
  DragFrom({640, 500});
  TapSlot(Plot24);
  EXPECT_EQ(Selected(), Plot24);
  const Vector3 place = Place();
  MenuSystem::MoveToPage({s_menu_player_inventory});
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  EXPECT_FALSE(OverlaySystem::IsWanted(s_overlay_city_context_menu));
  MenuSystem::MoveToPage({s_menu_city_map});
  EXPECT_TRUE(Until([] { return bool(CityCamera::Current()); }));
  // The camera exists before it has been placed for good, so a few frames pass before the exact
  // comparison.
  Frames(30);
  EXPECT_EQ(Place(), place);
}

TEST_F(CityCameraTest, ABookmarkLeadsToItsBuilding) {
  // The camera is tested for null first, because it is missing while another page is shown. The
  // same call serves for a city that is open and for one that has yet to be opened.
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
  // The selection starts on Plot24 and is never cleared, so each step has to move it from one slot
  // straight to the next, with the menu open again at the end.
  for (const CityTiles slot : {Castle, Plot56}) {  // a plot to build on is out of sight, too
    EXPECT_TRUE(CityFacts::SelectTile(slot, Entities::None));
    EXPECT_TRUE(Until([=] { return CityFacts::IsInView(slot); }));
    EXPECT_EQ(Selected(), slot);
    EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_city_context_menu));
  }
}

}  // namespace
