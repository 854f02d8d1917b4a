#pragma once

#include "engine/widgets/LinearLayout.h"

/// Places the children below each other.
class VerticalLayout : public LinearLayout {
 public:
  VerticalLayout() : LinearLayout(&Vector2::y) {}
};
