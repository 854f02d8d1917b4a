/*
 * Plays fingers and the wheel on a scene of map, button and tower and reads off where the
 * GameCamera ends up. Touches pass through the GestureMonitor, whose drags and pinches move the
 * camera's place and change its orthographic size, so nothing happens until frames have run.
 * DragFrom and Pinch spread their gestures over several frames for that reason.
 */
#include "ui/cameras/GameCamera.h"

#include "engine/world/BoxCollider2D.h"
#include "support/WidgetTest.h"

namespace {

/// A camera over the ground, ten units of which fill the screen's height. A button lies over it.
class GameCameraTest : public WidgetTest {
 protected:
  GameCameraTest() {
    Show(R"({"name": "gestures", "rect": {}, "components": {
        "EventSystemModuleManager": {"eventSystem": "events"}, "GestureMonitor": {}}},
      {"name": "map", "rect": {}, "components": {"GameCamera": {"Camera": "eye", "zoom":
        {"curve": [[-2, 0.25], [0, 1], [2, 4]]}}}},
      {"name": "eye", "rect": {}, "components": {"Camera": {"orthographic": true}}},
      {"name": "ok", "rect": {"left": 0, "bottom": 0, "width": 100, "height": 50},
       "components": {"Image": {}, "Button": {}}})");
    // Fetched before the second object of that name is made below.
    Transform& eye = Named("eye").GetTransform();
    eye.SetPosition({0, 30, 0});
    eye.SetRotation(Quaternion::Euler({90, 0, 0}));
    SceneObject& ui = SceneObject::New("eye");
    ui.tag = "UI Camera";
    ui.GetTransform().SetPosition({500, 250, -10});
    Camera& camera = ui.Add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 250;
    SceneObject& tower = SceneObject::New("tower");
    tower.tag = "Gesture Blocker";
    tower.Add<BoxCollider2D>().area = Rect{800, 400, 50, 50};
    map = The<GameCamera>("map");
  }

  /// How far the ground goes when a finger goes a hundred pixels to the right.
  float DragFrom(Vector2 at) {
    const float before = map->movement.Place()->x;
    finger.Down(at);
    Frames(2);
    for (int i = 1; i <= 5; ++i) {
      finger.Move(at + Vector2{20.0f * float(i), 0});
      Frames(1);
    }
    const float way = before - map->movement.Place()->x;
    // The release takes the mean of the last five steps, so ten frames at rest leave it no speed
    // to slide on with.
    Frames(10);
    finger.Up();
    Frames(2);
    map->SnapTo({});
    return way;
  }
  void Pinch(float apart) {
    Finger other{1};
    finger.Down({460, 250});
    other.Down({540, 250});
    Frames(1);
    // The pinch begins with this first movement, at 100 pixels, so it ends at a ratio of apart /
    // 100.
    finger.Move({450, 250});
    other.Move({550, 250});
    Frames(1);
    finger.Move({500 - apart / 2, 250});
    other.Move({500 + apart / 2, 250});
    Frames(2);
    finger.Up();
    other.Up();
    Frames(1);
  }

  Handle<GameCamera> map;
};

TEST_F(GameCameraTest, FollowsTheFingersThatAreMeantForIt) {
  EXPECT_EQ(GameCamera::current, map);
  // Ten units fill 500 pixels, so a hundred pixels are two units.
  EXPECT_NEAR(DragFrom({300, 200}), 2, 0.1f);
  EXPECT_EQ(DragFrom(On("ok")), 0) << "also once it has left the button";
  EXPECT_EQ(DragFrom({810, 410}), 0) << "the tower wants it";
  map->ignoreUIElements = true;
  EXPECT_NEAR(DragFrom(On("ok")), 2, 0.1f);

  Gestures::Drags += {kNoOwner, [](DragGesture& drag) { drag.carries = true; }};
  EXPECT_LT(DragFrom({300, 200}), 0.1f) << "the finger carries something";
}

TEST_F(GameCameraTest, ZoomsWithPinchesAndTheWheel) {
  const Camera& eye = *map->Camera;
  Pinch(200);
  // The size is 5 times the zoom, and 0.625 lies halfway between 0.25 and 1 on the curve.
  EXPECT_NEAR(eye.orthographicSize, 5 * 0.625f, 0.01f);
  Pinch(10);
  // A ratio of 0.1 pushes the size past 12.5, which is 5 times 2.5, the curve's value halfway
  // between 1 and 4.
  EXPECT_GT(eye.orthographicSize, 12.5f);
  EXPECT_TRUE(map->IsMoving());
  Frames(30);
  EXPECT_NEAR(eye.orthographicSize, 12.5f, 0.01f) << "back into its range";
  Input::Take({.kind = InputEvent::Kind::Wheel, .position = {300, 200}, .wheel = {0, 3}});
  Frames(2);
  EXPECT_LT(eye.orthographicSize, 11);
}

TEST_F(GameCameraTest, EndsItsWayWhenItIsShownAgain) {
  map->MoveTo({80, 0, 0});
  Frames(5);
  // Switching it off and on in the middle of the move puts it at its target at once, instead of
  // letting the glide go on.
  map->SetEnabled(false);
  map->SetEnabled(true);
  EXPECT_FALSE(map->IsMoving());
  EXPECT_NEAR(map->movement.Place()->x, 80, 0.01f);
}

}  // namespace
