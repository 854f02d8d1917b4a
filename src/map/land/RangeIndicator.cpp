#include "map/land/RangeIndicator.h"

#include "engine/objects/Members.h"
#include "engine/objects/Transform.h"

MEMBERS(RangeIndicator, SetRange)

void RangeIndicator::OnCreate() { oneTile_ = GetTransform().LocalScale(); }

void RangeIndicator::SetRange(float range) {
  GetTransform().SetLocalScale(oneTile_ * (2 * range + 1));
}
