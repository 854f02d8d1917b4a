/*
 * Compares durations, figures, places and input errors with the exact text they are turned into.
 * The tests pass values straight to the formatting functions; the fixture only points to the
 * content folder and then loads the texts from it, an order that has to stay.
 */
#include <gtest/gtest.h>

#include "enums/GlobalSettings.h"
#include "enums/ValueTypes.h"
#include "support/ContentFolder.h"
#include "support/EngineTest.h"
#include "support/LoadTexts.h"
#include "texts/TextUtils.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/formatting/TimeFormatting.h"

namespace {

class FormattingTest : public EngineTest {
 protected:
  FormattingTest() {
    Folders::content = ContentFolder();
    LoadTexts();
  }
};

TEST_F(FormattingTest, WritesLengthsOfTime) {
  const TimeFormatting::DurationStyle units, words{.useLongStrings = true},
      largest{.largestUnitOnly = true}, clock{.dynamic = true},
      zeros{.dynamic = true, .includeLeadingZeros = true},
      clockDays{.dynamic = true, .largestUnitOnly = true};
  struct Case {
    double seconds;
    TimeFormatting::DurationStyle style;
    std::string text;
  };
  // Two days and half an hour read "2d": the hours between are nought, and the minutes do not take
  // their place. With dynamic and largestUnitOnly together, five hours give nothing, as they make
  // no whole day. A negative length is written as zero.
  const Case cases[] = {
      {90, units, "1m 30s"},     {3600, units, "1h"},
      {-5, units, "0s"},         {2 * 86400 + 1800, units, "2d"},
      {60, words, "1 minute"},   {5 * 60, words, "5 minutes"},
      {90, largest, "1m"},       {86400 + 5 * 3600 + 3 * 60 + 9, clock, "1d 05:03:09"},
      {247, clock, "04:07"},     {247, zeros, "00:04:07"},
      {5 * 3600, clockDays, ""}, {-5, clock, "00:00"}};
  for (const Case& one : cases) {
    EXPECT_EQ(TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(one.seconds), one.style),
              one.text)
        << one.seconds;
  }
}

TEST_F(FormattingTest, WritesFiguresAndPlaces) {
  using enum ValueTypes;
  EXPECT_EQ(TextFormatting::FormatValue(2.5f, ValueTypes::Number, true), "+2.5");
  EXPECT_EQ(TextFormatting::FormatValue(-3, Percent, true), "-3%");
  // Zero takes a plus as well when a sign is asked for.
  EXPECT_EQ(TextFormatting::FormatValue(0, ValueTypes::Number, true), "+0");
  EXPECT_EQ(TextFormatting::FormatValue(1200, ValueTypes::Number), "1,200");
  // The fraction of a second is cut, not rounded up to 601.
  EXPECT_EQ(TextFormatting::FormatValue(600.9f, DurationDynamic), "00:10:00");
  // Cut towards zero: -3.7 gives -3, not -4.
  EXPECT_EQ(TextFormatting::FormatLocation({12.9f, -3.7f}), "[12,-3]");
}

TEST_F(FormattingTest, TellsWhatIsWrongWithAnInput) {
  // The signs ], ^ and - have a meaning of their own in the brackets of a regular expression, and
  // é is two bytes in UTF-8, yet each goes as one plain character.
  EXPECT_EQ(TextFormatting::Strip("a]b-cé^", "]^é-"), "abc");
  EXPECT_EQ(TextFormatting::Strip("abc", ""), "");

  using enum TextUtils::ValidationFailureReason;
  // There are three kinds of answer: a message, an empty message for an input refused in silence,
  // and nullopt where nothing is wrong.
  auto problem = [](std::string_view text, TextUtils::ValidationFailureReason reason) {
    return TextFormatting::InputProblem(text, TextUtils::ValidationFailure{reason, 3}, "Name");
  };
  EXPECT_EQ(problem("ab", MinLength), "Name: at least 3 characters.");
  EXPECT_EQ(problem("", MinLength), "") << "wrong, but without a word";
  EXPECT_EQ(problem("abcd", MaxLength), "Name: at most 3 characters.");
  EXPECT_EQ(problem("a$", InvalidCharacter), "Name: these characters are not allowed.");
  EXPECT_EQ(problem("", InvalidCharacter), std::nullopt);
  EXPECT_EQ(TextFormatting::InputProblem("abc", std::nullopt, "Name"), std::nullopt);
}

}  // namespace
