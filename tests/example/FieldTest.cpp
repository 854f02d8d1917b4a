/*
 * Loads the example field with the project's own content and moves its camera with fingers and
 * wheel. The tests note which ground point lies under a screen point, send input, run frames and
 * compare.
 */
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "engine/world/SpriteRenderer.h"
#include "support/EngineTest.h"
#include "support/Finger.h"

namespace {

struct FieldTest : EngineTest {
  Camera* camera = nullptr;

  FieldTest() {
    Folders::content = CONTENT_FOLDER;
    // The size is set before loading and makes (640, 360) the middle of the screen, on which the
    // positions below rely.
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("example_field"), "");
    camera = Camera::InOrder().at(0);
  }
  Vector3 GroundAt(Vector2 screen) const {
    Ray ray = camera->ScreenRay(screen);
    // Where the ray meets the plane y = 0: from a height of 10 with a direction of -0.5 in y, that
    // is 20 along the ray. A ray level with the ground has no such point.
    return ray.At(-ray.origin.y / ray.direction.y);
  }
  void ExpectGround(Vector2 screen, Vector3 ground) const {
    EXPECT_LT((GroundAt(screen) - ground).Length(), 0.01f);
  }
};

TEST_F(FieldTest, EveryLetterBecomesATile) {
  EXPECT_EQ(Scenes::FindAll<SpriteRenderer>().size(), 64u);
  EXPECT_TRUE(logged.empty());
}

TEST_F(FieldTest, TheGroundStaysUnderTheFinger) {
  Vector3 held = GroundAt({600, 300});
  Finger finger;
  finger.Down({600, 300});
  Frames(1);
  for (Vector2 at : {Vector2{650, 320}, {700, 400}, {500, 350}}) {
    finger.Move(at);
    Frames(1);
    ExpectGround(at, held);
  }
  finger.Up();
  Frames(3);
  ExpectGround({500, 350}, held);
}

TEST_F(FieldTest, ItZoomsWithTwoFingersAndTheWheel) {
  Finger one(1), two(2);
  one.Down({600, 300});
  two.Down({700, 300});
  Frames(1);
  Vector3 left = GroundAt({600, 300}), right = GroundAt({700, 300});
  float before = camera->orthographicSize;
  one.Move({570, 320});
  two.Move({720, 320});
  Frames(1);
  // The fingers go from 100 to 150 pixels apart, a factor of 1.5, and the visible size shrinks by
  // the same factor.
  EXPECT_NEAR(camera->orthographicSize, before / 1.5f, 0.01f);
  ExpectGround({570, 320}, left);
  ExpectGround({720, 320}, right);
  one.Up();
  two.Up();
  Frames(2);

  Vector3 pointed = GroundAt({800, 500});
  before = camera->orthographicSize;
  Input::Take({.kind = InputEvent::Kind::Wheel, .position = {800, 500}, .wheel = {0, 2}});
  Frames(1);
  EXPECT_LT(camera->orthographicSize, before);
  ExpectGround({800, 500}, pointed);
  // A turn far beyond what is needed, so the size must stop exactly at its lower limit.
  Input::Take({.kind = InputEvent::Kind::Wheel, .position = {800, 500}, .wheel = {0, 900}});
  Frames(1);
  EXPECT_EQ(camera->orthographicSize, 3) << "and no nearer";
}

TEST_F(FieldTest, TheFieldCannotBeDraggedOutOfSight) {
  Finger finger;
  // Twenty drags of 1100 pixels each would carry the field far away if nothing held it; the extra
  // 0.01 below allows for rounding.
  for (int i = 0; i < 20; ++i) {
    finger.Down({100, 360});
    finger.Move({1200, 360});
    finger.Up();
    Frames(3);
  }
  Vector3 middle = GroundAt({640, 360});
  EXPECT_LE(std::abs(middle.x), 13.01f);
  EXPECT_LE(std::abs(middle.z), 13.01f);
}

}  // namespace
