#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/objects/Transform.h"

/// A frame around one tile that grows to hold those around it. Its corners keep their size.
class RangeIndicator : public Component {
 public:
  Handle<Transform> outline;
  std::vector<Handle<Transform>> corners;  ///< clockwise from the top

  /// So many tiles to each side.
  void SetRange(float range);
};
