#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

/// Cuts towards zero. Defined for every input: what is too large becomes the largest whole number,
/// what is too small the smallest, and not-a-number becomes 0.
template <std::integral I = int, std::floating_point F>
constexpr I ToInt(F value) {
  using Limits = std::numeric_limits<I>;
  constexpr F limit = static_cast<F>(Limits::max() / 2 + 1) * 2;
  if (value >= limit) return Limits::max();
  if (value <= static_cast<F>(Limits::min())) return Limits::min();
  return value == value ? static_cast<I>(value) : I();
}

/// The nearest whole number, halves to the even one: 2.5 gives 2, 3.5 gives 4.
template <std::floating_point F>
F RoundToEven(F value) {
  return std::nearbyint(value);
}

/// The nearest number with so many decimals, halves away from zero: 2.5 gives 3, -2.5 gives -3.
template <std::floating_point F>
F RoundAwayFromZero(F value, int decimals = 0) {
  F unit = std::pow(F(10), static_cast<F>(decimals));
  return std::round(value * unit) / unit;
}

/// The nearest whole number, halves to the even one.
template <std::integral I = int, std::floating_point F>
I RoundToInt(F value) {
  return ToInt<I>(RoundToEven(value));
}

/// The largest whole number that is not above the value.
template <std::integral I = int, std::floating_point F>
I FloorToInt(F value) {
  return ToInt<I>(std::floor(value));
}

/// Shifts of which only the lowest 5 bits count, or 6 for 64-bit numbers: a shift by 33 is one
/// by 1.
template <std::integral I>
constexpr I ShiftLeft(I value, int by) {
  return static_cast<I>(value << (by & (sizeof(I) > 4 ? 63 : 31)));
}
template <std::integral I>
constexpr I ShiftRight(I value, int by) {
  return static_cast<I>(value >> (by & (sizeof(I) > 4 ? 63 : 31)));
}
