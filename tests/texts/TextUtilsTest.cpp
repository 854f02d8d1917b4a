/*
 * Runs tables of inputs and expected results against text validation, email syntax, control
 * character removal and format places. A row that fails prints its input, and rows do not depend
 * on one another, so new cases can go anywhere in a table.
 */
#include "texts/TextUtils.h"

#include <gtest/gtest.h>
#include "texts/StringUtils.h"

namespace {

using TextUtils::TextRules;
using Reason = TextUtils::ValidationFailureReason;

TEST(TextUtils, NamesTheFirstRuleThatATextBreaks) {
  const TextRules rules{
      .minLength = 3, .maxLength = 6, .invalidOutput = "Old", .regex = "^[a-z ]+$"};
  struct Case {
    std::string_view text;
    std::optional<Reason> reason;
    int limit = 0;
  };
  // Blanks around the text are cut before it is measured: "  Anna " has 7 characters and still
  // passes a limit of 6. The pattern ignores case, as "Anna" fits [a-z ], but invalidOutput does
  // not, as "old" passes. Four emoji are 4 code points but 8 UTF-16 units, hence too long.
  for (const Case& c : {Case{"  Anna ", {}},
                        {" \t ", Reason::EmptyInput},
                        {"ab", Reason::MinLength, 3},
                        {"abcdefg", Reason::MaxLength, 6},
                        {"😀😀😀😀", Reason::MaxLength, 6},
                        {"Old", Reason::InvalidOutput},
                        {"old", {}},
                        {"a-b", Reason::Regex}}) {
    auto failure = TextUtils::ValidateString(c.text, rules);
    ASSERT_EQ(failure.has_value(), c.reason.has_value()) << c.text;
    if (!failure) continue;
    EXPECT_EQ(failure->Reason, *c.reason) << c.text;
    EXPECT_EQ(failure->IntValue, c.limit) << c.text;
  }
}

TEST(TextUtils, LeavesTextsToTheServerWhoseRuleIsMalformed) {
  // The bracket is left open, so the pattern cannot be compiled. That yields no failure instead of
  // blocking the player's input.
  EXPECT_FALSE(TextUtils::ValidateString("Anna", {.maxLength = 6, .regex = "[a-"}));
}

TEST(TextUtils, TellsEmailAddresses) {
  for (std::string_view address :
       {"anna@example.com", "a@b.co", "a.b+c'd@mail.example.com", "anna@münchen.de",
        "\"anna b\"@example.com", "anna@[127.0.0.1]", "ANNA@EXAMPLE.COM", "1@xn--mnchen-3ya.de",
        "anna@my--mail.example.com"}) {
    EXPECT_TRUE(TextUtils::ValidateEmail(address)) << address;
  }
  for (std::string_view address :
       {"", "anna", "anna@example", "anna.example.com", "anna@example.c", "a..b@example.com",
        "anna.@example.com", ".anna@example.com", "anna@a..com", "anna@@example.com",
        "anna@example.com ", "an na@example.com", "anna@[1.2.3]"}) {
    EXPECT_FALSE(TextUtils::ValidateEmail(address)) << address;
  }
  // A label of a domain name may have 63 characters at most, and this one has 64.
  EXPECT_FALSE(TextUtils::ValidateEmail("a@" + std::string(64, 'x') + ".com"));
}

TEST(TextUtils, RemovesControlCharacters) {
  // U+0085 is a control character beyond ASCII and goes like the tab does. U+00A0 is a no-break
  // space, which is no control character and stays.
  EXPECT_EQ(TextUtils::RemoveControlCharacters("a\tb\r\n c\x7F\u0085\u00A0é"), "ab c\u00A0é");
}

TEST(StringUtils, CountsAndBuildsPlaces) {
  struct Case {
    std::string_view format;
    int places;
  };
  // {0} and {0:N1} share an index and count once, so the first row has 2 places. Doubled braces
  // are literal text: {{0}} has no place, while {{{0}}} is a place between two literal braces.
  for (const Case& c : {Case{"{0} {0:N1} {1}", 2}, {"{{0}}", 0}, {"{{{0}}}", 1}, {"none", 0}}) {
    EXPECT_EQ(StringUtils::GetStringArgsUniqueCount(c.format), c.places) << c.format;
  }
  EXPECT_EQ(StringUtils::BuildFormat(3, ", "), "{0}, {1}, {2}");
  EXPECT_EQ(StringUtils::BuildFormat(0, ", "), "");
}

}  // namespace
