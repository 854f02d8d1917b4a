/*
 * Formats values of many types and compares the texts: first the kinds of arguments, then widths
 * and patterns on one number, then formats that must be refused.
 */
#include "engine/language/Format.h"

#include <gtest/gtest.h>

#include <string>

namespace {

enum class Fruit { Apple, Pear };
ENUM_MEMBERS(Fruit, Apple, Pear)

TEST(Format, WritesEveryKindOfArgument) {
  EXPECT_EQ(Format("{1} of {0}{2}", 10, std::string("3"), '%'), "3 of 10%");
  // 7 has no name among the members, so the number itself is written.
  EXPECT_EQ(Format("{0} {1} {2}", true, Fruit::Pear, Fruit(7)), "True Pear 7");
  EXPECT_EQ(Format("[{0}][{1}]", std::optional<std::string>(), std::optional<int>(5)), "[][5]");
  EXPECT_EQ(Format("{0:dd/MM/yyyy} {1}", DateTime::Of(2018, 3, 5), TimeSpan::FromSeconds(90)),
            "05/03/2018 00:01:30");
  EXPECT_EQ(Format("plain"), "plain");
}

TEST(Format, AlignsAndFollowsPatterns) {
  // A negative width aligns to the left, a positive one to the right, and a text that is too long
  // is not cut. N0 rounds 1234.5 to 1,235.
  const struct {
    const char *format, *text;
  } cases[] = {
      {"{0,-10}|", "1234.5    |"},
      {"{0,9:N0}|", "    1,235|"},
      {"{0,3}|", "1234.5|"},
      {"{0 , 8 :F2}", " 1234.50"},
      {"{{0}} {{{0}}}", "{0} {1234.5}"},
      {"{0:0.00}", "1234.50"},
      {"", ""},
  };
  for (auto& [format, text] : cases) EXPECT_EQ(Format(format, 1234.5), text);
  // The emoji counts as two UTF-16 units, which leaves two spaces of the four.
  EXPECT_EQ(Format("{0,4}|", "\U0001F600"), "  \U0001F600|");
}

TEST(Format, MalformedTextsAreErrors) {
  // Numbers too large for an index or a width are refused like any other mistake.
  for (const char* bad : {"{1}", "{-1}", "{", "}", "{0", "{a}", "{}", "{0,}", "{0,999999999}",
                          "{0 x}", "{ 0}", "{0}}", "{99999999999}", "{0:Q}"}) {
    EXPECT_THROW(Format(bad, 1), FormatError) << bad;
  }
}

}  // namespace
