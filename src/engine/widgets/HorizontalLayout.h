#pragma once

#include "engine/widgets/LinearLayout.h"

/// Places the children side by side.
class HorizontalLayout : public LinearLayout {
 public:
  HorizontalLayout() : LinearLayout(&Vector2::x) {}
};
