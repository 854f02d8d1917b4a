/*
 * Keeps a length of time as one signed count of ticks, from which parts and totals are divided
 * out. The From functions all end in FromMilliseconds, which rounds and clamps. Addition and
 * subtraction check for overflow, and negation and the assigning operators go through them.
 */
#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/language/Numbers.h"

/// A length of time in ticks of 100 ns. Sums that leave the range stay at its end.
struct TimeSpan {
  static constexpr std::int64_t kMillisecond = 10'000, kSecond = 1000 * kMillisecond,
                                kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;
  static const TimeSpan Min, Max;

  std::int64_t ticks = 0;

  /// Rounded to whole milliseconds, and defined for every number.
  static TimeSpan FromMilliseconds(double n) {
    // Rounding comes before the multiplication, so 1.5 gives 2 ms, which is 20'000 ticks and not
    // 15'000. ToInt then handles infinities and not-a-number.
    return {ToInt<std::int64_t>(std::round(n) * kMillisecond)};
  }
  static TimeSpan FromSeconds(double n) { return FromMilliseconds(n * 1000); }
  static TimeSpan FromMinutes(double n) { return FromSeconds(n * 60); }
  static TimeSpan FromHours(double n) { return FromSeconds(n * 3600); }
  static TimeSpan FromDays(double n) { return FromSeconds(n * 86400); }

  /// The parts: 1 day, 2 hours, 3 minutes ... All are negative in a negative span.
  constexpr int Days() const { return static_cast<int>(ticks / kDay); }
  // The division drops the smaller parts and the remainder drops the days: 1.02:03:04 is 26 whole
  // hours, which leaves 2.
  constexpr int Hours() const { return static_cast<int>(ticks / kHour % 24); }
  constexpr int Minutes() const { return static_cast<int>(ticks / kMinute % 60); }
  constexpr int Seconds() const { return static_cast<int>(ticks / kSecond % 60); }
  constexpr int Milliseconds() const { return static_cast<int>(ticks / kMillisecond % 1000); }

  // The whole span in one unit, with its fraction: 36 hours are 1.5 days, where Days() gives 1.
  constexpr double TotalDays() const { return static_cast<double>(ticks) / kDay; }
  constexpr double TotalHours() const { return static_cast<double>(ticks) / kHour; }
  constexpr double TotalMinutes() const { return static_cast<double>(ticks) / kMinute; }
  constexpr double TotalSeconds() const { return static_cast<double>(ticks) / kSecond; }
  constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / kMillisecond; }

  constexpr auto operator<=>(const TimeSpan&) const = default;
  friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b);
  friend constexpr TimeSpan operator-(TimeSpan a);
  friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b);
  constexpr TimeSpan& operator+=(TimeSpan b) { return *this = *this + b; }
  constexpr TimeSpan& operator-=(TimeSpan b) { return *this = *this - b; }
};

// Defined out here because the type is incomplete inside its own braces.
inline constexpr TimeSpan TimeSpan::Min{std::numeric_limits<std::int64_t>::min()};
inline constexpr TimeSpan TimeSpan::Max{std::numeric_limits<std::int64_t>::max()};

constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) {
  TimeSpan sum;
  if (!__builtin_add_overflow(a.ticks, b.ticks, &sum.ticks)) return sum;
  // A sum overflows only if both have the same sign, so that of `a` tells which end was passed.
  return a.ticks < 0 ? TimeSpan::Min : TimeSpan::Max;
}
constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) {
  TimeSpan difference;
  if (!__builtin_sub_overflow(a.ticks, b.ticks, &difference.ticks)) return difference;
  // Here the signs differ, and again that of `a` decides.
  return a.ticks < 0 ? TimeSpan::Min : TimeSpan::Max;
}
// Subtracting from zero makes -Min give Max, where a plain negation would overflow.
constexpr TimeSpan operator-(TimeSpan a) { return TimeSpan() - a; }

/// "1.02:03:04.5000000": days and fractions of a second only where there are any.
std::string ToText(TimeSpan span);
