#pragma once

#include "engine/world/Screen.h"

/// A length on the glass, in pixels. Screens that do not tell their density count as 160 dpi.
inline float Millimetres(float length) {
  float density = Screen::dotsPerInch > 0 ? Screen::dotsPerInch : 160.0f;
  return length * density / 25.4f;
}
