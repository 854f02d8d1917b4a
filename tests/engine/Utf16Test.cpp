/*
 * Checks the text helpers on UTF-8 strings: lengths and cuts counted in UTF-16 units, the reading
 * of broken bytes, the way of a code point to UTF-8 and back, and trimming and case folding beyond
 * ASCII.
 */
#include "engine/language/Utf16.h"

#include <gtest/gtest.h>

#include "engine/language/TextCase.h"
#include "engine/language/Trim.h"

namespace {

TEST(Utf16, CountsAndCutsInUnitsWithoutSplittingCharacters) {
  const std::string text = "a\u00E9\U0001F600z";  // 1 + 1 + 2 + 1 units
  EXPECT_EQ(Utf16Length(text), 5u);
  // The emoji takes units 2 and 3. A cut that ends between them leaves it out, and one that starts
  // between them goes on behind it: {3, 2} covers units 3 and 4 and gives only z.
  const struct {
    std::size_t start, count;
    const char* cut;
  } cases[] = {
      {0, 2, "a\u00E9"},
      {0, 3, "a\u00E9"},
      {2, 2, "\U0001F600"},
      {3, 2, "z"},
      {2, 1, ""},
      {5, 1, ""},
      {9, 9, ""},
      {1, std::string::npos, "\u00E9\U0001F600z"},
      {std::string::npos, 1, ""},
  };
  for (auto& [start, count, cut] : cases) {
    EXPECT_EQ(Utf16Cut(text, start, count), cut) << start << " " << count;
  }
}

TEST(Utf16, ReadsBrokenTextsByteByByte) {
  const struct {
    std::string_view text;
    std::size_t length;
  } cases[] = {
      {"\xFF\x80", 2},      // no lead byte
      {"\xF0\x9F\x98", 3},  // cut off
      {"\xC3(", 2},         // no continuation
      {"\xC0\xAF", 2},      // longer than needed
      {"\xED\xA0\x80", 3},  // half a pair
      {"\xF4\x90\x80\x80", 4},
      {"", 0},
  };
  for (auto& [text, length] : cases) {
    EXPECT_EQ(Utf16Length(text), length) << testing::PrintToString(text);
    std::string all;
    // The pieces put together must be the input again, so broken bytes are neither dropped nor
    // replaced in the text.
    for (auto [code, bytes] : Characters(text)) all += bytes;
    EXPECT_EQ(all, text);
  }
}

TEST(Utf16, EveryCharacterComesBack) {
  for (char32_t code = 0; code <= 0x10FFFF; ++code) {
    std::string text = ToUtf8(code);
    Character character = FirstCharacter(text);
    // Halves of a surrogate pair are no characters, so they come back as U+FFFD.
    ASSERT_EQ(character.code, code >= 0xD800 && code <= 0xDFFF ? 0xFFFD : code);
    ASSERT_EQ(character.text, text);
  }
}

TEST(Trim, TakesAwayTheBlanksOfEveryScript) {
  EXPECT_EQ(Trim("\u3000 \t a \u00E9\u00A0\r\n"), "a \u00E9");
  EXPECT_EQ(Trim(" \u2003"), "");
  EXPECT_EQ(Trim(""), "");
}

TEST(TextCase, IdsFoldAsciiAndSearchesEveryLanguage) {
  EXPECT_EQ(AsciiUpper("s_menu \u00E9"), "S_MENU \u00E9");
  EXPECT_EQ(AsciiLower("Ark\u00C9"), "ark\u00C9");
  EXPECT_EQ(ToLower("\u00C9COLE \u0416\u0423\u041A I"), "\u00E9cole \u0436\u0443\u043A i");
}

}  // namespace
