#pragma once

#include <cstdint>

/// The one source of chance, for the frame's thread. A test that seeds it gets the same numbers
/// every time.
class Random {
 public:
  /// From 0 to 1.
  static float Value();
  static float Range(float least, float most) { return least + (most - least) * Value(); }
  /// Any whole number from `least` to before `end`; `least` where there is none.
  static int Range(int least, int end);
  static void Seed(std::uint64_t seed);
};
