/*
 * Converts between calendar dates and ticks counted from the first day of year 1, and between UTC
 * and the device's local time. The standard library does the calendar, counting days from 1970, so
 * kUnixDay is added or taken off on the way. UtcNow reads the system clock unless setClock holds
 * another time.
 */
#include "engine/language/DateTime.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <stdexcept>

#include "engine/values/Global.h"

namespace {

using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr int kUnixDay = 719'162;  // from the first day of year 1 to that of 1970
constexpr std::int64_t kUnixEpoch = kUnixDay * TimeSpan::kDay;

year_month_day Calendar(DateTime time) {
  return sys_days(std::chrono::days(time.ticks / TimeSpan::kDay - kUnixDay));
}

/// How far the device's local time is ahead of UTC at a moment of UTC.
TimeSpan LocalOffset(std::int64_t utcTicks) {
  std::time_t seconds = (utcTicks - kUnixEpoch) / TimeSpan::kSecond;
  std::tm local{};
  if (!localtime_r(&seconds, &local)) return {};
  // tm_gmtoff is in seconds, positive east of Greenwich, and includes daylight saving time.
  return {local.tm_gmtoff * TimeSpan::kSecond};
}

/// A clock that a test has set; 0 while the device's own is used.
std::atomic<std::int64_t> setClock = 0;

}  // namespace

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, Kind kind) {
  year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                      std::chrono::day(static_cast<unsigned>(day))};
  auto within = [](int value, int end) { return value >= 0 && value < end; };
  // The integers are checked themselves because the calendar types are only sure to hold months
  // and days up to 255: a month of 257 could turn into 1. Month 0 and day 0 are left to date.ok().
  if (year < 1 || year > 9999 || !within(month, 13) || !within(day, 32) || !date.ok() ||
      !within(hour, 24) || !within(minute, 60) || !within(second, 60)) {
    throw std::out_of_range("No such date and time");
  }
  std::int64_t days = sys_days(date).time_since_epoch().count();
  return {kUnixEpoch + days * TimeSpan::kDay + hour * TimeSpan::kHour + minute * TimeSpan::kMinute +
              second * TimeSpan::kSecond,
          kind};
}

int DateTime::DaysInMonth(int year, int month) {
  DateTime first = Of(year, month, 1);
  // December is set apart because Of refuses month 13. For February 2024, March 1 less February 1
  // gives 29.
  return month == 12 ? 31 : (Of(year, month + 1, 1) - first).Days();
}

int DateTime::Year() const { return static_cast<int>(Calendar(*this).year()); }
int DateTime::Month() const {
  return static_cast<int>(static_cast<unsigned>(Calendar(*this).month()));
}
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar(*this).day())); }
int DateTime::DayOfYear() const { return (*this - Of(Year(), 1, 1)).Days() + 1; }

DateTime DateTime::ToLocalTime() const {
  // A time of unspecified kind is taken as UTC here, but as local in ToUniversalTime.
  if (kind == Kind::Local) return *this;
  return DateTime{ticks, Kind::Local} + LocalOffset(ticks);
}

DateTime DateTime::ToUniversalTime() const {
  if (kind == Kind::Utc) return *this;
  // The offset is needed at the UTC moment, which isn't known yet. Say the offset goes from +1 to
  // +2 at 01:00 UTC: for 01:30 local, the first lookup gives +2 and a guess of 23:30, where the
  // second finds +1 and so 00:30.
  std::int64_t guess = ticks - LocalOffset(ticks).ticks;
  return DateTime{ticks, Kind::Utc} - LocalOffset(guess);
}

DateTime DateTime::UtcNow() {
  if (std::int64_t set = setClock) return {set, Kind::Utc};
  using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::kSecond>>;
  auto now = std::chrono::system_clock::now().time_since_epoch();
  return {kUnixEpoch + std::chrono::duration_cast<Ticks>(now).count(), Kind::Utc};
}

void DateTime::SetUtcNow(DateTime now) {
  // A static, so that the reset is registered once, however often the clock is set.
  static const bool registered = (globals::Register([] { setClock = 0; }), true);
  static_cast<void>(registered);
  setClock = now.ticks;
}

void DateTime::AdvanceSetClock(TimeSpan span) {
  // While the device's clock is in use this does nothing; adding to 0 would set a clock in year 1.
  if (setClock) setClock += span.ticks;
}
