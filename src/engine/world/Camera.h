#pragma once

#include <optional>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/values/Event.h"
#include "engine/world/Listed.h"
#include "engine/world/Ray.h"

class Painter;
struct Projection;

/// Looks along its object's forward axis and draws what it sees while it is enabled.
///
/// Screen points are pixels from the lower left; viewport points run from (0, 0) at the lower left
/// to (1, 1) at the upper right. Their z is the distance along the forward axis, which may be
/// negative: an orthographic camera also sees what lies behind it.
class Camera : public Listed<Camera> {
 public:
  bool orthographic = false;
  float orthographicSize = 5;  ///< half the height of what it sees, in units of the world
  float fieldOfView = 60;      ///< degrees from the lower to the upper edge, in perspective
  float depth = 0;             ///< cameras with a greater one draw over the others
  std::vector<int> layers;     ///< the object layers that it draws; none means all
  /// Fills the screen first. Without it the camera draws over what is there.
  std::optional<Colour> background;

  /// Around the drawing of each frame.
  Event<Painter&> BeforeDrawing, AfterDrawing;

  /// Width of the view for each unit of its height.
  float Aspect() const;

  Vector3 WorldToViewport(Vector3 point) const;
  Vector3 ViewportToWorld(Vector3 point) const;
  Vector3 WorldToScreen(Vector3 point) const;
  Vector3 ScreenToWorld(Vector3 point) const;
  Ray ViewportRay(Vector2 point) const;
  Ray ScreenRay(Vector2 point) const;

  /// How it sees the world now, on a picture of that size.
  Projection Onto(Vector2 picture) const;
  bool Draws(const SceneObject& object) const;

  /// The enabled ones, in the order in which they draw.
  static void PutInOrder(std::vector<Camera*>& cameras);
  static std::vector<Camera*> InOrder();
};
