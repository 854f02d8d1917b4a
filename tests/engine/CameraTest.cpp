/*
 * Checks the way from world to screen and back, and the rays that pick boxes along it. The camera
 * tests convert points in both directions on a screen of 200 x 100, so a view is twice as wide as
 * it is high. The collider tests build on the same fixture: they place boxes, send flat rays or
 * rays of a camera through them, and compare the names of the boxes met, nearest first.
 */
#include "engine/world/Camera.h"

#include "engine/world/BoxCollider.h"
#include "engine/world/BoxCollider2D.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"

namespace {

struct CameraTest : EngineTest {
  CameraTest() { Screen::size = Vector2{200, 100}; }

  Camera& MakeCamera(Vector3 position, Vector3 degrees, bool orthographic) {
    SceneObject& object = SceneObject::New("camera");
    object.GetTransform().SetPosition(position);
    object.GetTransform().SetRotation(Quaternion::Euler(degrees));
    Camera& camera = object.Add<Camera>();
    camera.orthographic = orthographic;
    return camera;
  }
  static void ExpectNear(Vector3 a, Vector3 b, float off = 1e-3f) {
    EXPECT_LT((a - b).Length(), off)
        << a.x << ' ' << a.y << ' ' << a.z << " is not " << b.x << ' ' << b.y << ' ' << b.z;
  }
};

// A viewport runs from 0 to 1 across the screen, and its z is the distance in front of the camera,
// negative behind it. By default an orthographic camera shows 5 units up and 10 sideways from its
// middle, so {10, 5, 0} is the corner {1, 1}. In perspective at 90 degrees, half the height equals
// the distance: 10 away it shows 10 up and 20 sideways. The last case is the camera's own
// position, where the distance is 0 and the middle of the screen is expected.
TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
  struct {
    bool orthographic;
    Vector3 position, degrees, world, viewport;
  } cases[] = {
      {true, {0, 0, 0}, {0, 0, 0}, {0, 0, 7}, {0.5f, 0.5f, 7}},
      {true, {0, 0, 0}, {0, 0, 0}, {10, 5, 0}, {1, 1, 0}},
      {true, {0, 0, 0}, {0, 0, 0}, {-10, -5, -3}, {0, 0, -3}},
      {true, {3, 0, 4}, {90, 0, 0}, {3, -2, 9}, {0.5f, 1, 2}},  // looks down
      // The map's camera stands on the ground: half of what it shows lies behind it.
      {true, {100, 0, 100}, {31, 45, 0}, {90, 0, 90}, {0.5f, -0.2283811f, -12.122180f}},
      {false, {0, 0, 0}, {0, 0, 0}, {20, 10, 10}, {1, 1, 10}},
      {false, {0, 0, 0}, {0, 90, 0}, {10, 10, 0}, {0.5f, 1, 10}},
      {false, {5, 40, -20}, {40, 10, 0}, {5, 40, -20}, {0.5f, 0.5f, 0}},
  };
  for (auto& c : cases) {
    Camera& camera = MakeCamera(c.position, c.degrees, c.orthographic);
    camera.fieldOfView = 90;
    ExpectNear(camera.WorldToViewport(c.world), c.viewport);
    Vector3 screen{c.viewport.x * 200, c.viewport.y * 100, c.viewport.z};
    // Pixels are up to 200 times as large as viewport units, so the error allowed is larger, too.
    ExpectNear(camera.WorldToScreen(c.world), screen, 0.1f);
    ExpectNear(camera.ViewportToWorld(c.viewport), c.world);
    ExpectNear(camera.ScreenToWorld(screen), c.world);

    // A ray leads through all that lies at one point of the screen.
    Ray ray = camera.ScreenRay(screen.XY());
    // The direction has length 1, so At(25) is 25 units along the ray. Off the middle of a
    // perspective view that is less than 25 in depth, so the depth found is put into the expected
    // value and only x and y are compared.
    EXPECT_NEAR(ray.direction.Length(), 1, 1e-5f);
    ExpectNear(camera.WorldToViewport(ray.At(25)),
               {c.viewport.XY(), camera.WorldToViewport(ray.At(25)).z});
  }
}

TEST_F(CameraTest, CamerasDrawInTheOrderOfTheirDepth) {
  // The camera to be drawn last is made first, so the order of creation would give the wrong
  // answer. A disabled camera is left out.
  Camera& last = MakeCamera({}, {}, true);
  Camera& first = MakeCamera({}, {}, true);
  Camera& off = MakeCamera({}, {}, true);
  last.depth = 1;
  off.SetEnabled(false);
  EXPECT_EQ(Camera::InOrder(), (std::vector<Camera*>{&first, &last}));
}

struct ColliderTest : CameraTest {
  template <class Box>
  Box& MakeBox(const char* name, Vector3 position, Vector3 degrees = {},
               Vector3 scale = {1, 1, 1}) {
    SceneObject& object = SceneObject::New(name);
    object.GetTransform().SetLocalPosition(position);
    object.GetTransform().SetLocalRotation(Quaternion::Euler(degrees));
    object.GetTransform().SetLocalScale(scale);
    return object.Add<Box>();
  }
  // Joins the names in the order of the boxes, so one text shows both which were met and in which
  // order.
  template <class Box>
  static std::string Names(const std::vector<Handle<Box>>& boxes) {
    std::string names;
    for (const auto& box : boxes) names += box->Name();
    return names;
  }
};

// Depth plays no part in flat rays: z is 50, -3 and 9 here. Box b is a square of side 2 on its
// corner, reaching 1.41 from its centre, so {7.3, 0} is inside it, but {6.9, 0.9} is not, though
// its upright bounds would contain that point. Box a spans -1 to 2 across and -1 to 1 up, so a ray
// at 1.1 passes above it. A direction of zero, or one as short as 1e-7, asks only which boxes
// contain the origin. Boxes scaled to nothing or disabled are never met.
TEST_F(ColliderTest, FlatRaysMeetBoxesInTheOrderOfDistance) {
  MakeBox<BoxCollider2D>("c", {10, 0, 50});
  MakeBox<BoxCollider2D>("b", {6, 0, -3}, {0, 0, 45}, {2, 2, 2});
  MakeBox<BoxCollider2D>("a", {0, 0, 9}).area = Rect{-1, -1, 3, 2};
  MakeBox<BoxCollider2D>("no size", {3, 0, 0}, {}, {0, 0, 0});
  MakeBox<BoxCollider2D>("off", {3, 0, 0}).SetEnabled(false);
  struct {
    Vector2 origin, direction;
    const char* met;
  } cases[] = {
      {{0, 0}, {1, 0}, "abc"},   {{20, 0}, {-1, 0}, "cba"}, {{20, 0}, {1, 0}, ""},
      {{0, 0.9f}, {1, 0}, "ab"}, {{0, 1.1f}, {1, 0}, "b"},  {{0, 0}, {}, "a"},
      {{0, 0}, {1e-7f, 0}, "a"}, {{7.3f, 0}, {}, "b"},      {{6.9f, 0.9f}, {}, ""},
      {{3, 0}, {}, ""},
  };
  for (auto& c : cases) {
    EXPECT_EQ(Names(BoxCollider2D::Hit(c.origin, c.direction)), c.met)
        << c.origin.x << ' ' << c.origin.y;
  }
}

TEST_F(ColliderTest, RaysOfCamerasMeetBoxesInSpace) {
  MakeBox<BoxCollider>("far", {0, 0, 30});
  MakeBox<BoxCollider>("near", {0, 0, 10}, {0, 45, 0}).size = {4, 1, 1};
  MakeBox<BoxCollider>("aside", {5, 0, 10});
  MakeBox<BoxCollider>("behind", {0, 0, -10});
  Camera& camera = MakeCamera({}, {}, false);
  // Both boxes ahead lie on the middle ray, and the nearer comes first although it was made later.
  // The one behind the camera is left out.
  EXPECT_EQ(Names(BoxCollider::Hit(camera.ViewportRay({0.5f, 0.5f}))), "nearfar");
  EXPECT_EQ(Names(BoxCollider::Hit(camera.ScreenRay(camera.WorldToScreen({5, 0, 10}).XY()))),
            "aside");
}

TEST_F(ColliderTest, BoundsAreUpright) {
  BoxCollider& box = MakeBox<BoxCollider>("box", {10, 0, 0}, {0, 90, 0});
  box.centre = {0, 0, 1};
  box.size = {2, 4, 6};
  // The turn by 90 degrees carries the centre {0, 0, 1} to {1, 0, 0}, which added to the position
  // gives 11. It also swaps width and depth, so {2, 4, 6} becomes {6, 4, 2}.
  ExpectNear(box.WorldBounds().Centre(), {11, 0, 0});
  ExpectNear(box.WorldBounds().Size(), {6, 4, 2});
}

}  // namespace
