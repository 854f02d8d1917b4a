#pragma once

#include "engine/math/Rect.h"
#include "engine/objects/Component.h"

/// The hand that points at what the player shall touch. Its pivot is the fingertip; the drawing
/// points up to the left.
class FTUEHandController : public Component {
 public:
  /// Touches the place from the side where there is more room for the hand, or where it covers
  /// nothing that stands above.
  void PointAt(Rect place, bool fromBelow);
};
