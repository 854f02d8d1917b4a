/*
 * Moves cameras about and checks where they come to rest. The fixture tilts an orthographic camera
 * by 45 degrees over bounded ground and hands it to a MovableCamera, which the tests feed with
 * drags and targets and step by hand through Run, so that the frame time is theirs to choose. The
 * engine's own frames drive the CameraLerp instead, and the last test needs no scene at all.
 */
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"
#include "ui/cameras/CameraZoomControl.h"
#include "ui/cameras/GameCamera.h"
#include "ui/cameras/MovableCamera.h"

namespace {

/// A camera that looks down on the ground at an angle, over a field of 100 by 100 units.
class MovableCameraTest : public EngineTest {
 protected:
  MovableCameraTest() {
    // On a square screen an orthographic size of 5 shows ten units both ways, so a drag of 0.1
    // moves the view by one unit.
    Screen::size = Vector2{1000, 1000};
    camera.orthographic = true;
    camera.orthographicSize = 5;
    camera.GetTransform().SetPosition({0, 30, 0});
    camera.GetTransform().SetRotation(Quaternion::Euler({45, 0, 0}));
    movable.SetCamera(camera);
    movable.SetBounds(GroundArea{{0, 0, 0}, {100, 0, 0}, {0, 0, 100}});
    movable.margin = 10;
    movable.SnapTo({50, 0, 50});
  }
  void Run(float seconds, int fps = 60) {
    for (int i = 0; i < int(seconds * float(fps)); ++i) movable.Update(1 / float(fps));
  }
  Vector3 At() const { return *movable.Place(); }

  Camera& camera = SceneObject::New("camera").Add<Camera>();
  MovableCamera movable;
};

TEST_F(MovableCameraTest, TheGroundFollowsTheFinger) {
  const Vector3 touched = camera.ScreenRay({700, 600}).origin;  // moves with the camera
  movable.OnDrag({0.1f, 0});
  EXPECT_NEAR(At().x, 49, 1e-3f) << "the view is ten units wide";
  EXPECT_NEAR(camera.ScreenRay({800, 600}).origin.x, touched.x, 1e-3f);
  movable.OnDrag({0, 0.1f});
  // One unit up the screen is longer on ground seen at 45 degrees: 1 / sin(45) = 1.414 units.
  EXPECT_NEAR(At().z, 50 - std::sqrt(2.0f), 1e-3f);
  EXPECT_FLOAT_EQ(camera.GetTransform().Position().y, 30);
  movable.Lock(true);
  movable.OnDrag({0.1f, 0});
  EXPECT_NEAR(At().x, 49, 1e-3f);
}

TEST_F(MovableCameraTest, ComesBackFromTheEdgeAtAnyFrameRate) {
  for (int fps : {20, 120}) {
    movable.SnapTo({50, 0, 50});
    for (int i = 0; i < 200; ++i) {
      movable.OnDrag({0.2f, 0});
      movable.Update(1 / float(fps));
      ASSERT_GE(At().x, -1e-3f);
    }
    EXPECT_LT(At().x, 8) << "into the margin";
    movable.OnDragEnd();
    Run(3, fps);
    EXPECT_NEAR(At().x, 10, 0.1f) << fps;
    EXPECT_NEAR(At().z, 50, 0.1f);
  }
}

TEST_F(MovableCameraTest, KeepsAllThatItSeesInAnAreaAtAnAngle) {
  movable.margin = 0;
  movable.holdsView = true;
  // A corner and the two edges that leave it: the corners are (50, 0), (100, 50), (50, 100) and
  // (0, 50), a square standing on its tip with its middle at (50, 50).
  movable.SetBounds(GroundArea{{50, 0, 0}, {50, 0, 50}, {-50, 0, 50}});
  // At the tip a view ten units wide would reach past both edges, so it has to go up along z; by
  // symmetry x stays near 50.
  movable.SnapTo({50, 0, 0});
  movable.Update(0.1f);
  const Vector3 back = At();
  EXPECT_GT(back.z, 5);
  EXPECT_NEAR(back.x, 50, 1);
  camera.orthographicSize = 500;  // more than there is
  movable.Update(0.1f);
  EXPECT_NEAR(At().x, 50, 1);
  EXPECT_NEAR(At().z, 50, 1);
}

TEST_F(MovableCameraTest, GlidesToAPlaceAndStopsThere) {
  movable.MoveTo({80, 0, 20});
  Run(0.2f);
  EXPECT_TRUE(movable.MoveToTarget());
  movable.OnDrag({0.3f, 0});
  EXPECT_FALSE(movable.IsBeingDragged()) << "it goes on";
  Run(4);
  EXPECT_FALSE(movable.MoveToTarget());
  EXPECT_NEAR(At().x, 80, 0.2f);
  EXPECT_NEAR(At().z, 20, 0.2f);
  movable.MoveTo({200, 0, 50});  // outside
  Run(6);
  EXPECT_FALSE(movable.MoveToTarget()) << "it would tremble for ever";
  EXPECT_NEAR(At().x, 100, 0.2f);
  movable.MoveTo({96, 0, 50});  // in the margin, from which only fingers let it come back
  Run(6);
  EXPECT_NEAR(At().x, 96, 0.2f);
}

TEST_F(MovableCameraTest, FollowsAPlaceThatMovesOnWhenItArrives) {
  movable.MoveTo({60, 0, 50});
  // Stops as soon as the target is 0.001 away, or after 600 frames. Run cuts its count to a whole
  // number; the extra 1e-4 makes the product about 1.006, so it does exactly one frame.
  for (int i = 0; i < 600 && std::abs(At().x - 60) > 1e-3f; ++i) Run(1 / 60.0f + 1e-4f);
  ASSERT_NEAR(At().x, 60, 1e-2f);
  movable.Refresh({70, 0, 50});
  Run(4);
  EXPECT_NEAR(At().x, 70, 0.2f);
}

TEST_F(MovableCameraTest, AFlingGoesAsFarAtAnyFrameRate) {
  std::vector<float> ends;
  for (int fps : {30, 60, 120}) {
    movable.SnapTo({50, 0, 50});
    // A fifth of a second at each rate: 6, 12 or 24 drags that add up to 0.2 of the screen, two
    // units.
    for (int i = 0; i < fps / 5; ++i) {
      movable.OnDrag({-1.0f / float(fps), 0});
      movable.Update(1 / float(fps));
    }
    movable.OnDragEnd();
    Run(3, fps);
    ends.push_back(At().x);
  }
  EXPECT_NEAR(ends[0], ends[2], 0.5f) << ends[1];
}

TEST_F(MovableCameraTest, AFrameOfSecondsNeitherStopsNorThrowsIt) {
  for (float slow : {0.1f, 0.5f, 2.0f}) {
    for (int before = 1; before < 15; ++before) {
      movable.SnapTo({50, 0, 50});
      movable.MoveTo({55, 0, 50});
      Run(float(before) / 30 + 0.001f, 30);
      movable.Update(slow);
      Run(2);
      EXPECT_FALSE(movable.MoveToTarget()) << slow << " s, after " << before << " frames";
    }
  }
  std::vector<float> ends;
  // The first frame after the release lasts 1/30 of a second or ten seconds; the slide must end at
  // the same place either way.
  for (float frame : {1 / 30.0f, 10.0f}) {
    movable.SnapTo({50, 0, 50});
    for (int i = 0; i < 6; ++i) {
      movable.OnDrag({-0.05f, 0});
      movable.Update(1 / 30.0f);
    }
    movable.OnDragEnd();
    movable.Update(frame);
    Run(5);
    ends.push_back(At().x);
  }
  EXPECT_NEAR(ends[1], ends[0], 0.1f) << "let go, it slides on a little";
}

class CountedLerp : public CameraLerp {
 public:
  int completed = 0;

 protected:
  void OnLerpComplete() override { ++completed; }
};

TEST_F(MovableCameraTest, IsLedAlongCurves) {
  const Vector3 start = camera.GetTransform().Position();
  CountedLerp& lerp = SceneObject::New("lerp").Add<CountedLerp>();
  lerp.movementCurve = Curve::Linear({0, 0}, {1, 1});
  // The zoom takes two seconds, the movement one. After 1.5 seconds the camera has arrived and its
  // size is 5 + 4 * 0.75 = 8; the lerp is complete only when both curves have ended.
  lerp.zoomCurve = Curve::Linear({0, 5}, {2, 9});
  lerp.Move(camera, start + Vector3{10, 0, 0});
  Frames(10, 0.05);
  EXPECT_NEAR(camera.GetTransform().Position().x, start.x + 5, 0.6f);
  Frames(20, 0.05);
  EXPECT_FLOAT_EQ(camera.GetTransform().Position().x, start.x + 10);
  EXPECT_NEAR(camera.orthographicSize, 8, 0.2f) << "that takes longer";
  EXPECT_EQ(lerp.completed, 0);
  Frames(20, 0.05);
  EXPECT_FLOAT_EQ(camera.orthographicSize, 9);
  EXPECT_EQ(lerp.completed, 1);

  lerp.Move(camera, start);
  Frames(2, 0.05);
  lerp.Object().SetActive(false);
  Frames(60, 0.05);
  EXPECT_EQ(lerp.completed, 1) << "cut short";
}

TEST(CameraZoomControlTest, PinchesMoveItAndItComesBackIntoItsRange) {
  CameraZoomControl zoom;
  // The zoom is the position on the curve plus one: the range of 1 to 3 allows 2 to 4, while the
  // curve itself goes on to 5.
  zoom.curve = Curve::Linear({0, 1}, {4, 5});
  zoom.range = {1, 3};
  zoom.SetCurveToMax();
  zoom.Reset();
  zoom.Calculate(1);
  EXPECT_FLOAT_EQ(zoom.GetZoom(), 4);
  zoom.Calculate(2);
  EXPECT_FLOAT_EQ(zoom.GetZoom(), 2.5f);
  // Stops at the end of the curve, beyond the range; CheckForThreshold then starts the way back to
  // 4, for which 0.7 seconds are enough.
  zoom.Calculate(0.0f);
  EXPECT_FLOAT_EQ(zoom.GetZoom(), 5);
  zoom.CheckForThreshold();
  EXPECT_TRUE(zoom.IsZooming());
  for (int i = 0; i < 7; ++i) zoom.Update(0.1f);
  EXPECT_FALSE(zoom.IsZooming());
  EXPECT_FLOAT_EQ(zoom.GetZoom(), 4);

  zoom.curve = Curve::Linear({0, 1}, {4, 5});
  zoom.Calculate(1000);
  zoom.Reset();
  const float before = zoom.GetZoom();
  // Comparisons with NaN are false, so a plain clamp could let it through and it would stay in the
  // zoom.
  zoom.Calculate(std::numeric_limits<float>::quiet_NaN());
  EXPECT_FLOAT_EQ(zoom.GetZoom(), before);
}

}  // namespace
