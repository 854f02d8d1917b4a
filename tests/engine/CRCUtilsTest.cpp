/*
 * Pins hashes and digests to fixed values, so that a change in how texts are folded, cut to bytes,
 * chained or read from files shows up here.
 */
#include "engine/language/CRCUtils.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

using CRCUtils::Case;

static_assert(CRCUtils::GenerateInt("None") == -1225125244);
static_assert(CRCUtils::DefaultSprite == 153499795);

TEST(CRCUtils, HashesTextsAsTheServerDoes) {
  const struct {
    std::string_view text;
    Case folding;
    std::uint32_t hash;
  } cases[] = {
      {"", Case::Upper, 0},
      {"StringWithVariableCase", Case::AsIs, 456953603},
      {"StringWithVariableCase", Case::Upper, 411514475},
      {"StringWithVariableCase", Case::Lower, 1017057915},
      {"abc", Case::AsIs, 3403398717},
      {"\u0141", Case::AsIs, 740712820},  // only the low byte counts, here that of an A
      {"A", Case::AsIs, 740712820},
  };
  for (auto& [text, folding, hash] : cases) {
    EXPECT_EQ(CRCUtils::Generate(text, folding), hash) << text;
  }
  // This character is two UTF-16 units, D83D and DE00, whose low bytes are 3D and 00. The length
  // is given because a zero byte would otherwise end the text.
  EXPECT_EQ(CRCUtils::Generate("\U0001F600", Case::AsIs),
            CRCUtils::GenerateFromBytes({"\x3D\x00", 2}));
  EXPECT_EQ(CRCUtils::Generate("GRASS", Case::Upper, CRCUtils::Generate("TILE")), 1172245601u);
  // An empty text gives 0 even when an earlier hash, here 5, is passed in to continue from.
  EXPECT_EQ(CRCUtils::Generate("", Case::Upper, 5), 0u);
}

TEST(CRCUtils, DigestsFilesAsAsciiText) {
  EXPECT_EQ(CRCUtils::GenerateHashFromData(""), "D41D8CD98F00B204E9800998ECF8427E");
  std::string path = testing::TempDir() + "digest.txt";
  // The mark at the start is left out of the digest, and the two bytes of the accented letter
  // count as one question mark.
  std::ofstream(path) << "\xEF\xBB\xBF"
                      << "a\u00E9b";
  EXPECT_EQ(CRCUtils::GenerateHashFromFile(path), CRCUtils::GenerateHashFromData("a?b"));
  EXPECT_THROW(CRCUtils::GenerateHashFromFile(path + ".missing"), std::exception);
}

}  // namespace
