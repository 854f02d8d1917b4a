#pragma once

#include "engine/math/Vector2.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

class Painter;

/// What the player looks at. Without a painter, nothing is drawn and all else goes on.
class Screen {
 public:
  static Global<Vector2> size;       ///< pixels
  static Global<float> dotsPerInch;  ///< 0 when unknown

  /// Every frame is drawn on this from now on; it must outlive that. Null ends it.
  static void SetPainter(Painter* painter);
  static bool IsSeen();
  /// The device runs out of memory: of all pictures only those on the screen stay ready.
  static void FreeUnused();

  /// A frame is drawn and not yet shown: whoever wants its picture captures it now.
  static Global<Event<Painter&>> Drawn;

  /// For the frame loop: all cameras in their order, then what lies on the screen itself.
  static void Draw();
};
