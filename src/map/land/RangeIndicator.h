#pragma once

#include "engine/math/Vector3.h"
#include "engine/objects/Component.h"

/// A mark on the ground that is drawn around one tile, and grows with the range that it shows.
class RangeIndicator : public Component {
 public:
  /// So many tiles to each side.
  void SetRange(float range);

 protected:
  void OnCreate() override;

 private:
  Vector3 oneTile_;
};
