/*
 * Parses JSON texts and asks for their contents, both for well-formed input, which must be written
 * back unchanged, and for input that is broken or of another shape.
 */
#include "engine/language/JsonValue.h"

#include <gtest/gtest.h>

namespace {

TEST(JsonValue, GivesBackWhatItReads) {
  // The keys are out of alphabetical order on purpose, as order must be kept. The long number is
  // the largest signed 64-bit integer, which a double cannot hold exactly.
  constexpr std::string_view kText =
      R"({"z":[1,-2.5,9223372036854775807],"a":{"text":"é\n\"","flag":true},"none":null,"empty":[{}]})";
  JsonValue value = JsonValue::Parse(kText);
  EXPECT_EQ(value.Write(), kText);
  EXPECT_EQ(value.Find("a")->TextOf("text"), "é\n\"");
  EXPECT_EQ(value.ListOf("z").size(), 3u);
  EXPECT_EQ(JsonValue(std::string("broken \xff")).Write(), "\"broken \uFFFD\"");
}

TEST(JsonValue, AnswersWhateverOthersWrote) {
  for (const char* text :
       {"", "{", "5", "[]", "null", R"({"a": 1, "b": "c"})", "{} x", "\"\xff\""}) {
    JsonValue value = JsonValue::ParseOrNull(text);
    EXPECT_FALSE(value.TextOf("a")) << text;
    EXPECT_TRUE(value.ListOf("b").empty()) << text;
    EXPECT_THROW(value.AllTexts(), JsonError) << text;
  }
  // Deep nesting must end in an error before it uses up the stack.
  EXPECT_THROW(JsonValue::Parse(std::string(1'000'000, '[')), JsonError);
  // Comments are skipped, and of two equal keys the later one counts.
  EXPECT_EQ(JsonValue::Parse(R"({"a": "1", /* once more */ "a": "2"})").AllTexts(),
            (JsonValue::Texts{{"a", "2"}}));
}

}  // namespace
