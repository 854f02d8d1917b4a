#pragma once

#include <optional>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/values/Handle.h"

class Camera;

/// A rectangle on the ground, which may stand at an angle.
struct GroundArea {
  Vector3 corner;
  Vector3 across, along;  // its sides, from that corner
};

/// Moves a camera over the ground, at its own height: with a finger, which the ground follows, or
/// to a place. It stays within an area. Near the edge of that it moves ever more slowly, and let go
/// it comes back from there.
///
/// For the components of cameras, which pass gestures on and call Update in every late update.
class MovableCamera {
 public:
  float margin = 0;        ///< how near to the edge that begins, in units
  bool holdsView = false;  ///< all that the camera sees stays in the area, not just its middle
  float slide = 0.02f;     ///< what is left of its speed a second after it was let go
  float acceleration = 150, deceleration = 50, maxVelocity = 100;  ///< on the way to a place

  void SetCamera(Handle<Camera> camera);
  /// Without one it goes everywhere.
  void SetBounds(std::optional<GroundArea> bounds) { bounds_ = bounds; }
  /// Fingers can't move it.
  void Lock(bool locked) { locked_ = locked; }

  /// The finger's way in parts of the screen. A camera that is on its way to a place goes on.
  void OnDrag(Vector2 way);
  void OnDragEnd() { dragged_ = false; }

  /// Places are those that the middle of its view shows.
  void MoveTo(Vector3 place);
  void SnapTo(Vector3 place);
  /// The place that it is on its way to has moved.
  void Refresh(Vector3 place);
  /// It is there at once, if it is on its way.
  void EndTravel();
  void Reset();
  void Update(float seconds);

  /// It stands there, or as near as its area lets it.
  bool IsAt(Vector3 place) const;
  bool IsBeingDragged() const { return dragged_; }
  bool MoveToTarget() const { return moving_; }
  /// What the middle of its view shows of the ground; nothing where it looks past that.
  std::optional<Vector3> Place() const { return GroundAt({0.5f, 0.5f}); }

 private:
  std::optional<Vector3> GroundAt(Vector2 viewport) const;
  void Shift(Vector3 by);
  void Travel(float seconds);
  /// How far past the edge, or into the margin, it stands, or would after such a way: towards the
  /// inside.
  Vector3 Excess(float keepOff, Vector3 way = {}) const;
  Vector3 Damped(Vector3 way) const;

  Handle<Camera> camera_;
  std::optional<GroundArea> bounds_;
  bool locked_ = false, dragged_ = false, moving_ = false;
  bool arrived_ = false;  // in the last update
  Vector3 velocity_;      // that a finger has given it
  Vector3 recent_;        // moved by a finger since the last update
  Vector3 target_;
  float speed_ = 0;  // on the way there
};
