#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/language/Numbers.h"
#include "engine/math/Vector2.h"

/// A cell of the world map, or a chunk of cells: x counts columns, y rows.
struct IntVector2 {
  std::int32_t x = 0, y = 0;

  static constexpr IntVector2 FromVector2(Vector2 v) { return {ToInt(v.x), ToInt(v.y)}; }
  constexpr operator Vector2() const { return {float(x), float(y)}; }

  /// Different for all cells that a map can have.
  constexpr std::int32_t GetHashCode() const { return x + 4096 + (y + 4096) * 65536; }

  friend constexpr IntVector2 operator+(IntVector2 a, IntVector2 b) {
    return {a.x + b.x, a.y + b.y};
  }
  constexpr bool operator==(const IntVector2&) const = default;
};

std::string ToText(IntVector2 cell);

template <>
struct std::hash<IntVector2> {
  std::size_t operator()(IntVector2 cell) const { return hash<int>()(cell.GetHashCode()); }
};
