/*
 * Checks the conversion of numbers to whole numbers, to text and back. Conversions to whole
 * numbers have a result for any input, while formatting throws FormatError for a pattern that
 * doesn't suit the number and parsing returns an empty optional. The notation of the player is
 * shared state, so the test that changes it has to put it back.
 */
#include "engine/language/Numbers.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/language/FormatError.h"
#include "engine/language/Notation.h"
#include "engine/language/NumberText.h"

namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();
constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();

TEST(Numbers, EveryFloatBecomesAWholeNumber) {
  EXPECT_EQ(ToInt(-3.9f), -3);
  // This is one more than an int holds, so the result stops at the limit. The next line uses a
  // double because a float can't hold 2147483647 exactly.
  EXPECT_EQ(ToInt(2147483648.0f), 2147483647);
  EXPECT_EQ(ToInt(2147483647.0), 2147483647);
  EXPECT_EQ(ToInt(-kInfinity), -2147483647 - 1);
  EXPECT_EQ(ToInt(kNotANumber), 0);
  EXPECT_EQ(ToInt<std::uint8_t>(-1.0f), 0);
  EXPECT_EQ(ToInt<std::uint8_t>(300.0f), 255);
  // The limit for 64 bits is about 9.22e18.
  EXPECT_EQ(ToInt<std::int64_t>(1e19), std::numeric_limits<std::int64_t>::max());
  EXPECT_EQ(FloorToInt(-1.5f), -2);
}

TEST(Numbers, HalvesGoWhereTheRuleSays) {
  // Halves go to the even neighbour or away from zero, so 2.5 becomes 2 or 3. RoundToInt follows
  // the even rule.
  const struct {
    double value, even, away;
  } cases[] = {{0.5, 0, 1}, {1.5, 2, 2}, {2.5, 2, 3}, {-2.5, -2, -3}, {-0.4, 0, 0}};
  for (auto [value, even, away] : cases) {
    EXPECT_EQ(RoundToEven(value), even) << value;
    EXPECT_EQ(RoundAwayFromZero(value), away) << value;
    EXPECT_EQ(RoundToInt(value), even) << value;
  }
  EXPECT_EQ(RoundAwayFromZero(0.1235, 3), 0.124);
}

TEST(Numbers, ShiftsWrap) {
  // Only the low five bits of the distance count for an int: 33 acts as 1, -1 as 31 and 34 as 2.
  // With 64 bits, 33 stays 33.
  EXPECT_EQ(ShiftLeft(1, 33), 2);
  EXPECT_EQ(ShiftLeft(1, -1), std::numeric_limits<int>::min());
  EXPECT_EQ(ShiftLeft(std::int64_t{1}, 33), 8589934592);
  EXPECT_EQ(ShiftRight(-8, 34), -2);
}

TEST(NumberText, WritesEveryPattern) {
  // Floats show at most seven digits, so 1234567 stays plain while 16777216 needs an exponent.
  // 2.675 becomes 2.68 although its binary value lies slightly below the half, and a result that
  // rounds to zero loses its minus sign.
  const struct {
    Number number;
    const char *pattern, *text;
  } cases[] = {
      {true, "", "True"},
      {-1234567, "", "-1234567"},
      {std::numeric_limits<std::int64_t>::min(), "", "-9223372036854775808"},
      {std::numeric_limits<std::uint64_t>::max(), "", "18446744073709551615"},
      {0.1f, "", "0.1"},
      {0.1 + 0.2, "", "0.3"},
      {16777216.0f, "", "1.677722E+07"},
      {1234567.0f, "", "1234567"},
      {0.0001, "", "0.0001"},
      {-0.000012, "", "-1.2E-05"},
      {-0.0, "", "0"},
      {kNotANumber, "N0", "NaN"},
      {-kInfinity, "0.00", "-Infinity"},
      {-1234567, "N0", "-1,234,567"},
      {999.5, "N0", "1,000"},
      {1234.5, "n2", "1,234.50"},
      {2.675, "F2", "2.68"},
      {1e21, "F0", "1000000000000000000000"},
      {1.005f, "F", "1.01"},
      {-0.004, "F2", "0.00"},
      {0.05, "F1", "0.1"},
      {0.04, "F1", "0.0"},
      {7, "D2", "07"},
      {-7, "D4", "-0007"},
      {-168359098, "X8", "F5F70B46"},
      {255, "x", "ff"},
      {0.5, "0.00", "0.50"},
      {25.5f, "0", "26"},
      {1234567.891, "#,##0.##", "1,234,567.89"},
      {-1234, "#,##0.##", "-1,234"},
      {0, "#,##0", "0"},
      {7, "0,000", "0,007"},
      {0.256, "0%", "26%"},
      {0, "0.0%", "0.0%"},
      {12, "000 of", "012 of"},
      {0.25, "#.0", ".3"},
  };
  for (auto& [number, pattern, text] : cases) {
    EXPECT_EQ(ToText(number, pattern), text) << pattern;
  }
  // Applies to patterns such as "n1"; text without a pattern keeps the point, so that it can be
  // read back anywhere.
  Notation::ofPlayer = Notation{.group = " ", .decimal = ","};
  EXPECT_EQ(ToText(1234567.5, "n1"), "1 234 567,5");
  EXPECT_EQ(ToText(1234567.5), "1234567.5") << "what isn't meant for players";
  // Later tests would otherwise write with these separators.
  Notation::ofPlayer = Notation();
  EXPECT_THROW(ToText(1.5, "D2"), FormatError);
  EXPECT_THROW(ToText(1, "Q"), FormatError);
}

TEST(NumberText, ReadsWhatPeopleWrite) {
  EXPECT_EQ(Parse<int>(" -42\n"), -42);
  EXPECT_EQ(Parse<int>("+42"), 42);
  EXPECT_EQ(Parse<bool>(" tRue "), true);
  // 2147483648 is one too many for an int, and "1.0" is refused although its value is whole.
  for (const char* bad : {"", " ", "-", "+-1", "4 2", "42x", "2147483648", "1.0"}) {
    EXPECT_EQ(Parse<int>(bad), std::nullopt) << bad;
  }

  // An empty optional marks text that must be refused, including 1e999, which is beyond a double.
  const struct {
    const char* text;
    std::optional<double> value;
  } cases[] = {{"1.5", 1.5},    {" 1,234.50 ", 1234.5},
               {"(2)", -2},     {"2.5-", -2.5},
               {"-$.5", -0.5},  {"$ 5", 5},
               {"1e-2", 0.01},  {"-Infinity", -kInfinity},
               {"1E+15", 1e15}, {"", {}},
               {".", {}},       {"--1", {}},
               {"1.2.3", {}},   {"0x10", {}},
               {"1e999", {}},   {"inf", {}}};
  for (auto& [text, value] : cases) EXPECT_EQ(Parse<double>(text), value) << text;
  EXPECT_EQ(Parse<float>("0.1"), 0.1f);
}

}  // namespace
