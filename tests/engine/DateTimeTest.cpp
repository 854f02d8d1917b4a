/*
 * Compares dates, spans and their texts with fixed values. The fixture sets the zone of the whole
 * process, so local times come out the same on each machine, and its end puts back UTC and the
 * globals, among them a clock that a test has set. Dates are mostly checked through ToText, so a
 * wrong pattern can fail a calendar test too. The spans at the end need no zone and do without the
 * fixture.
 */
#include "engine/language/DateTime.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "engine/language/FormatError.h"
#include "engine/values/Global.h"

namespace {

using Kind = DateTime::Kind;

/// Puts the device into central Europe: an hour ahead of UTC, two in summer.
class DateTimeTest : public testing::Test {
 protected:
  // In this notation the sign is turned round: -1 means an hour ahead of UTC. Summer time runs
  // from the last Sunday of March to the last Sunday of October.
  DateTimeTest() { SetZone("CET-1CEST,M3.5.0,M10.5.0/3"); }
  ~DateTimeTest() override {
    SetZone("UTC");
    globals::ResetAll();
  }
  static void SetZone(const char* zone) {
    setenv("TZ", zone, 1);
    // The C library takes up a changed TZ here.
    tzset();
  }
};

TEST_F(DateTimeTest, KnowsTheCalendar) {
  DateTime leapDay = DateTime::Of(2020, 2, 29, 23, 59, 59);
  EXPECT_EQ(leapDay.ticks, 637186175990000000);
  // 31 days of January and 29 of February.
  EXPECT_EQ(leapDay.DayOfYear(), 60);
  EXPECT_EQ(leapDay.DayOfWeek(), 6);
  EXPECT_EQ(ToText(leapDay + TimeSpan::FromSeconds(1), "yyyy-MM-dd"), "2020-03-01");
  // 2100 can be divided by 100 but not by 400, so it is no leap year.
  EXPECT_EQ(DateTime::DaysInMonth(2100, 2), 28);
  EXPECT_EQ(DateTime::DaysInMonth(9999, 12), 31);
  EXPECT_THROW(DateTime::Of(2021, 2, 29), std::out_of_range);
  // Cut down to eight bits, 257 would be 1 and pass as a valid day.
  EXPECT_THROW(DateTime::Of(2021, 2, 257), std::out_of_range);
  EXPECT_THROW(DateTime::Of(0, 1, 1), std::out_of_range);
}

TEST_F(DateTimeTest, ExtremesStayWhereTheyAre) {
  EXPECT_EQ(ToText(DateTime::Min, "o"), "0001-01-01T00:00:00.0000000");
  EXPECT_EQ(ToText(DateTime::Max, "o"), "9999-12-31T23:59:59.9999999");
  EXPECT_EQ(DateTime::Max + TimeSpan::Max, DateTime::Max);
  EXPECT_EQ(DateTime::Min - TimeSpan::FromDays(1), DateTime::Min);
  EXPECT_EQ(DateTime::Min + TimeSpan::Min, DateTime::Min);
  // Taking away the most negative span moves forward, so the result stops at the upper end instead
  // of wrapping round.
  EXPECT_EQ(DateTime::Min - TimeSpan::Min, DateTime::Max);
  EXPECT_EQ(TimeSpan::Max + TimeSpan::FromDays(1), TimeSpan::Max);
  EXPECT_EQ(TimeSpan::Min - TimeSpan::FromDays(1), TimeSpan::Min);
  EXPECT_EQ(-TimeSpan::Min, TimeSpan::Max);
  EXPECT_EQ(TimeSpan::FromDays(1e300), TimeSpan::Max);
}

TEST_F(DateTimeTest, LocalTimeFollowsTheDevicesZone) {
  DateTime winter = DateTime::Of(2018, 1, 15, 23, 30, 0, Kind::Utc);
  DateTime summer = DateTime::Of(2018, 7, 15, 22, 30, 0, Kind::Utc);
  // 23:30 and one hour, or 22:30 and two in summer, both make 00:30 of the next day.
  EXPECT_EQ(ToText(winter.ToLocalTime(), "o"), "2018-01-16T00:30:00.0000000+01:00");
  EXPECT_EQ(ToText(summer.ToLocalTime(), "o"), "2018-07-16T00:30:00.0000000+02:00");
  for (DateTime utc : {winter, summer}) {
    EXPECT_EQ(utc.ToLocalTime().ToUniversalTime(), utc);
    // A time knows its kind, so converting it a second time must not shift it again.
    EXPECT_EQ(utc.ToLocalTime().ToLocalTime(), utc.ToLocalTime());
    EXPECT_EQ(utc.ToUniversalTime(), utc);
  }
}

TEST_F(DateTimeTest, WritesEveryPattern) {
  // A tick is a ten millionth of a second, so these are the seven decimals 1234567 that "o"
  // writes.
  DateTime time = DateTime::Of(2018, 3, 5, 14, 2, 9, Kind::Utc) + TimeSpan{1234567};
  const struct {
    const char *pattern, *text;
  } cases[] = {
      {"", "03/05/2018 14:02:09"},
      {"o", "2018-03-05T14:02:09.1234567Z"},
      {"yyyy-MM-dd-HH_mm_ss_fff", "2018-03-05-14_02_09_123"},
      {"ddd MMM dd HH:mm:ss {}zzzz yyyy", "Mon Mar 05 14:02:09 {}+00:00 2018"},
      {"dddd, MMMM dd, yyyy h:mm:ss tt", "Monday, March 05, 2018 2:02:09 PM"},
      {"d.M.yy 'at' H:m", "5.3.18 at 14:2"},
      {"t", "14:02"},
  };
  for (auto& [pattern, text] : cases) EXPECT_EQ(ToText(time, pattern), text);
  // Date() drops the time of day, and the twelve-hour clock writes midnight as 12, not 0.
  EXPECT_EQ(ToText(time.Date(), "h tt"), "12 AM");
  EXPECT_THROW(ToText(time, "q"), FormatError);
  EXPECT_THROW(ToText(time, "d 'open"), FormatError);
}

TEST_F(DateTimeTest, ReadsOnlyWhatItsPatternSays) {
  constexpr const char* kPattern = "dd/MM/yyyy HH:mm";
  EXPECT_EQ(ParseDate("05/03/2018 14:22", kPattern), DateTime::Of(2018, 3, 5, 14, 22));
  // Each text breaks the pattern or the calendar in its own way: a line break left over, a day of
  // one digit, other separators, a day February lacks, hour 24, letters.
  for (const char* bad : {"", "05/03/2018 14:22\n", "5/03/2018 14:22", "05-03-2018 14:22",
                          "31/02/2018 14:22", "05/03/2018 24:00", "aa/03/2018 14:22"}) {
    EXPECT_EQ(ParseDate(bad, kPattern), std::nullopt) << bad;
  }
}

TEST_F(DateTimeTest, ASetClockMovesWithItsOwnSteps) {
  DateTime start = DateTime::Of(2018, 7, 1, 12, 0, 0, Kind::Utc);
  DateTime::SetUtcNow(start);
  DateTime::AdvanceSetClock(TimeSpan::FromSeconds(1.5));
  EXPECT_EQ((DateTime::UtcNow() - start).TotalSeconds(), 1.5);
  EXPECT_EQ(ToText(DateTime::Now(), "HH:mm"), "14:00");
  globals::ResetAll();
  // The real clock is back: the set one stood in 2018 and would fail here.
  EXPECT_GT(DateTime::UtcNow(), DateTime::Of(2020, 1, 1));
}

TEST(TimeSpan, FallsIntoParts) {
  // 86400 + 7200 + 180 + 4.5 seconds: one day, two hours, three minutes and 4.5 seconds.
  TimeSpan span = TimeSpan::FromSeconds(93784.5);
  EXPECT_EQ(ToText(span), "1.02:03:04.5000000");
  EXPECT_EQ(ToText(-span), "-1.02:03:04.5000000");
  EXPECT_EQ(ToText(TimeSpan::FromMinutes(5)), "00:05:00");
  EXPECT_EQ((-span).Hours(), -2);
  // Half a millisecond is rounded up to a whole one.
  EXPECT_EQ(TimeSpan::FromMilliseconds(0.5).ticks, TimeSpan::kMillisecond);
  EXPECT_EQ(span.TotalMinutes(), 1563.075);
  EXPECT_EQ(TimeSpan::FromSeconds(std::nan("")), TimeSpan());
}

}  // namespace
