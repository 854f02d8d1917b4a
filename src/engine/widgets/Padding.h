#pragma once

#include "engine/objects/Content.h"

/// Room that a layout leaves free along its edges. Content writes [left, bottom, right, top].
struct Padding {
  int left = 0, bottom = 0, right = 0, top = 0;
  constexpr bool operator==(const Padding&) const = default;
};
template <>
struct Content<Padding> : ContentOfValue<Padding> {};
