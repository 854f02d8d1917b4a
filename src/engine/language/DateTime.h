#pragma once

#include <optional>
#include <string_view>

#include "engine/language/TimeSpan.h"

/// A moment in ticks of 100 ns since the start of year 1, as UTC or as the device's local time.
/// The default is the earliest moment and stands for "not set".
///
/// Comparisons and differences use the ticks alone. Sums that leave the years 1 to 9999 stay at
/// their end.
struct DateTime {
  enum class Kind : std::uint8_t { Unspecified, Utc, Local };
  static const DateTime Min, Max;

  std::int64_t ticks = 0;
  Kind kind = Kind::Unspecified;

  /// Throws std::out_of_range where the calendar has no such moment.
  static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                     Kind kind = Kind::Unspecified);
  static int DaysInMonth(int year, int month);

  int Year() const;
  int Month() const;
  int Day() const;
  int DayOfYear() const;
  /// 0 is Sunday.
  int DayOfWeek() const { return static_cast<int>((ticks / TimeSpan::kDay + 1) % 7); }
  constexpr TimeSpan TimeOfDay() const { return {ticks % TimeSpan::kDay}; }
  constexpr DateTime Date() const { return {ticks - ticks % TimeSpan::kDay, kind}; }

  /// An unspecified time is taken to be of the other kind.
  DateTime ToLocalTime() const;
  DateTime ToUniversalTime() const;

  /// The device's clock. Once a test has set it, it moves with the frames only.
  static DateTime UtcNow();
  static DateTime Now() { return UtcNow().ToLocalTime(); }
  static void SetUtcNow(DateTime now);
  /// Only for the frame loop: moves a clock that was set.
  static void AdvanceSetClock(TimeSpan span);

  friend constexpr bool operator==(DateTime a, DateTime b) { return a.ticks == b.ticks; }
  friend constexpr auto operator<=>(DateTime a, DateTime b) { return a.ticks <=> b.ticks; }
  friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks - b.ticks}; }
  friend constexpr DateTime operator+(DateTime a, TimeSpan b);
  friend constexpr DateTime operator-(DateTime a, TimeSpan b) { return a + -b; }
};

inline constexpr DateTime DateTime::Min{};
inline constexpr DateTime DateTime::Max{3'652'059 * TimeSpan::kDay - 1};

constexpr DateTime operator+(DateTime a, TimeSpan b) {
  if (b.ticks < -a.ticks) return {0, a.kind};
  if (b.ticks > DateTime::Max.ticks - a.ticks) return {DateTime::Max.ticks, a.kind};
  return {a.ticks + b.ticks, a.kind};
}

/// By a pattern such as "dd/MM/yyyy HH:mm", with names in English; "o" is ISO 8601 to the tick.
/// The letters mean what they do in the texts of the string tables. Throws FormatError.
std::string ToText(DateTime time, std::string_view pattern = {});

/// Reads a text that is written exactly by a pattern of dd, MM, yyyy, HH, mm, ss and other signs.
std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern);
