#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/world/Listed.h"

/// Lets the player touch the widgets of the canvas on its object. Without it, or while it is
/// disabled, touches go through them.
class CanvasRaycaster : public Listed<CanvasRaycaster> {
 public:
  /// The widget that the player sees at that point of the screen, on whatever canvas.
  static Handle<SceneObject> TopmostAt(Vector2 screenPoint);
};
