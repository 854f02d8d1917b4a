/*
 * Checks the dialect of the regular expressions, what their matches and replacements contain, and
 * which patterns or searches end in an error. A last test sorts names with the collation.
 */
#include "engine/language/Regex.h"

#include <gmock/gmock.h>

#include "engine/language/Collation.h"
#include "engine/language/StableSort.h"

namespace {

using testing::ElementsAre;
using testing::SizeIs;

TEST(Regex, FindsWhatTheServersDialectSays) {
  const struct {
    // A pattern may be found somewhere without matching the whole text: "b+" is in "abbc" but
    // isn't all of it.
    const char *pattern, *text;
    bool found, all;
  } cases[] = {
      {R"(^[\w ]+$)", "\u00C9cole 5 \u0416", true, true},
      {"b+", "abbc", true, false},
      {"B", "abc", true, false},
      {"[]x]", "a]", true, false},         // "]" at the start stands for itself
      {"^[a[&&]+$", "a[&", true, true},    // so do "[" and "&&"
      {R"(^[^\]]+$)", "a[b", true, true},  // and whatever is escaped
      {R"([\\]\d)", "\\7", true, true},
      {R"(\<size=.\>)", "<size=9>", true, true},
      {"", "", true, true},
      {"a", "", false, false},
  };
  for (auto& [pattern, text, found, all] : cases) {
    Regex regex(pattern, Regex::Case::Ignored);
    EXPECT_EQ(regex.IsFoundIn(text), found) << pattern;
    EXPECT_EQ(regex.MatchesAllOf(text), all) << pattern;
  }
  EXPECT_FALSE(Regex("B").IsFoundIn("abc"));
}

TEST(Regex, MatchesArePartsOfTheText) {
  Regex placeholders(R"((?<!\{)(?>\{\{)*\{\d(.*?))");
  // Doubled braces are skipped in pairs, so "{{1}}" holds no placeholder, while "{{{2}}}" has one
  // brace left over and counts.
  EXPECT_THAT(placeholders.FindAll("{0} {{1}} {{{2}}} {0:N0}"), SizeIs(3));

  std::string text = "\u00E9 a=1 b=";
  auto matches = Regex(R"((\w)=(\d)?)").FindAll(text);
  EXPECT_THAT(matches, ElementsAre(ElementsAre("a=1", "a", "1"), ElementsAre("b=", "b", "")));
  // Matches point into the searched text, which must outlive them. The accented letter takes two
  // bytes and the gap one, hence 3.
  EXPECT_EQ(matches[0][0].data(), text.data() + 3);
  // The replacement is taken literally; "$1" names no group.
  EXPECT_EQ(Regex("[aeiou]").Replace("\u00E9 banana", "$1"), "\u00E9 b$1n$1n$1");
  EXPECT_EQ(Regex("x*").Replace("abc", "-"), "-a-b-c-");
}

TEST(Regex, BadAndHostilePatternsAreErrors) {
  for (const char* bad : {"(", "[", "a{2,1}", "*", "[]", "\\"}) {
    EXPECT_THROW(Regex{bad}, RegexError) << bad;
  }
  std::string text(40, 'a');
  // Nested repeats can split forty letters in countless ways before the "!" rules them all out, so
  // the search gives up with an error. Without the "!" the first try succeeds.
  EXPECT_THROW(Regex("^(a+)+$").IsFoundIn(text + "!"), RegexError);
  EXPECT_TRUE(Regex("^(a+)+$").IsFoundIn(text));
  // Neither a long run of repeats nor a stray byte that isn't UTF-8 may fail here.
  EXPECT_NO_THROW(Regex("(a|b)*c").IsFoundIn(std::string(100'000, 'a') + "c\xFF"));
}

TEST(Collation, OrdersNamesAsPeopleDo) {
  std::vector<std::string> names{"Zoe", "\u00E9mile", "emma", "Emil", "anna", "Anna", "\u0416", ""};
  StableSort(names, Collate);
  EXPECT_THAT(names,
              ElementsAre("", "anna", "Anna", "Emil", "\u00E9mile", "emma", "Zoe", "\u0416"));
}

}  // namespace
