#include "map/land/RangeIndicator.h"

#include "engine/objects/Members.h"

MEMBERS(RangeIndicator, outline, corners, SetRange)

void RangeIndicator::SetRange(float range) {
  const float size = 2 * range + 1;
  outline->SetLocalScale({size, size, 1});
  // From the middle of a tile's picture to its corners.
  constexpr Vector3 kCorners[] = {{0, 1.28f, 0}, {2.56f, 0, 0}, {0, -1.28f, 0}, {-2.56f, 0, 0}};
  for (std::size_t i = 0; i < corners.size() && i < std::size(kCorners); ++i) {
    corners[i]->SetLocalPosition(kCorners[i] * (size - 1));
  }
}
