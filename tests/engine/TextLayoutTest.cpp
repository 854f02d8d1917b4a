/*
 * Lays out text and checks line breaks, alignment, sizes, carets and the glyphs chosen for many
 * scripts, along with rich text tags and the files behind pictures and fonts. Positions in a text
 * are counted in UTF-16 units, tags included, and the same numbers index the lines, the carets and
 * the corners of the triangles, four to a unit. Heights count upwards from the bottom. Some tests
 * compare a layout with a second one or paint it and look at the pixels, since exact widths depend
 * on the fonts.
 */
#include "engine/drawing/TextLayout.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/drawing/Font.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/RichText.h"
#include "engine/drawing/ShapedText.h"
#include "engine/language/Utf16.h"

namespace {

/// The lines as they stand in the text, with | between them.
std::string Lines(const std::string& text, const TextLayout& layout) {
  std::string lines;
  for (auto& line : layout.lines) {
    // The end of a line is exclusive, and the blanks or the line feed that close it belong to it.
    lines +=
        (lines.empty() ? "" : "|") + std::string(Utf16Cut(text, line.first, line.end - line.first));
  }
  return lines;
}

// The area is empty, but the preferred width is that of the text without wrapping.
float Width(const std::string& text, TextSettings settings = {}) {
  return TextLayout(text, settings, {}).preferredWidth;
}

TEST(TextLayout, BreaksLines) {
  struct {
    std::string text, longestLine, lines;
    bool wrap = true;
  } cases[] = {
      {"one two three", "one two", "one two |three"},
      {"one two three", "one tw", "one |two |three"},
      {"one two   ", "one two", "one two   "},
      {"one two\nthree\n", "one two", "one two\n|three\n|"},
      {"one two three", "one two", "one two three", false},
      {"wellbeing", "wellb", "wellb|eing"},
      {"well-being", "well-be", "well-|being"},
      {"", "one", ""},
      {"名前は「新しい」。", "名前は「新しい", "名前は「新し|い」。"},
      {"新しいアイテム", "新しいアイ", "新しい|アイテム"},
      {"名前\u200Bは新\u200Bしい", "名前は新し", "名前\u200Bは新\u200B|しい"},
      {"one two\u2001", "one two", "one |two\u2001"},
      {"one \u2001\u2001", "one \u2001", "one \u2001|\u2001"},
      {"one \u2001\u2060\u2001\u2060", "one \u2001", "one \u2001\u2060|\u2001\u2060"},
      {"<b>one</b> two", "one", "<b>one</b> |two"},
  };
  for (auto& c : cases) {
    // The case that starts with a tag has its first word in bold, so the width is measured in bold
    // as well.
    float width = Width(c.longestLine, {.bold = c.text[0] == '<'});
    EXPECT_EQ(Lines(c.text, TextLayout(c.text, {.wrap = c.wrap}, {width, 100})), c.lines);
  }
}

TEST(TextLayout, ATextFitsItsPreferredSize) {
  for (float pixels : {0.75f, 1.0f, 1.3671f, 2.0f}) {
    for (std::string text : {"Upgrade the castle", "كلمات كثيرة", "城を強化する"}) {
      TextSettings settings{.size = 17, .cut = true, .pixelsPerUnit = pixels};
      // The preferred width, given back as the area, must hold the text on one line at any of
      // these scales, despite rounding to pixels.
      TextLayout free(text, settings, {}), exact(text, settings, {free.preferredWidth, 1000});
      EXPECT_EQ(exact.lines.size(), 1u) << text << " at " << pixels;
      // At size 17 the line is 17 * 1.36 = 23.12 high, give or take one and a half pixels.
      EXPECT_NEAR(exact.preferredHeight, 17 * 1.36f, 1.5f / pixels);
    }
  }
}

TEST(TextLayout, StandsWhereItsAlignmentSays) {
  // The nine alignments count row by row from the top left, so 5 is column 2 of row 1: right, in
  // the middle.
  for (int i = 0; i < 9; ++i) {
    Picture canvas(150, 120);
    Painter painter(canvas);
    painter.Begin();
    TextLayout layout("HHH\nH", {.alignment = TextAlignment(i)}, {150, 120});
    painter.Draw(layout.triangles, {.picture = layout.picture.get(), .snap = true});
    painter.End();
    // The box starts inside out, so the first bright pixel sets all four sides. The right and top
    // sides are exclusive.
    int left = 150, right = 0, bottom = 120, top = 0;
    for (int y = 0; y < 120; ++y) {
      for (int x = 0; x < 150; ++x) {
        if (canvas.At(x, y).r < 128) continue;
        left = std::min(left, x), right = std::max(right, x + 1);
        bottom = std::min(bottom, y), top = std::max(top, y + 1);
      }
    }
    int column = i % 3, row = i / 3;
    // Centred means as much room on the left as on the right. On the right side, left = 150 -
    // width puts the right edge at 150.
    EXPECT_NEAR(left, column == 0 ? 1 : column == 1 ? 150 - right : 150 - (right - left), 3) << i;
    // The same for the height, measured from the top. The tolerance is wider because lines are
    // higher than their capitals.
    EXPECT_NEAR(120 - top, row == 0 ? 5 : row == 1 ? bottom : 120 - (top - bottom), 5) << i;
  }
}

TEST(TextLayout, MovesIntoAnAreaOfAnotherHeightAsIfLaidOutThere) {
  for (int alignment = 0; alignment < 9; ++alignment) {
    // The odd scale and the half unit in the height would bring out any difference in rounding
    // between moving and laying out anew.
    TextSettings settings{.alignment = TextAlignment(alignment), .pixelsPerUnit = 1.3f};
    TextLayout moved("one\ntwo", settings, {100, 31}), there("one\ntwo", settings, {100, 80.5f});
    moved.MoveInto(80.5f, settings);
    EXPECT_NEAR(moved.lines[1].bottom, there.lines[1].bottom, 1e-4f);
    EXPECT_NEAR(moved.triangles.vertices[0].position.y, there.triangles.vertices[0].position.y,
                1e-4f);
  }
}

TEST(TextLayout, LeavesOutLinesThatDoNotFit) {
  std::string text = "\U0001F600 one\ntwo\nthree";
  float two = TextLayout("1\n2", {}, {}).preferredHeight;
  // The height holds two lines. Only the layout with "cut" drops the third; the other draws it
  // outside its area.
  TextLayout cut(text, {.cut = true}, {200, two + 1}), whole(text, {}, {200, two});
  EXPECT_EQ(cut.lines.size(), 2u);
  // The emoji counts as two units: 2 + 4 for " one", 1 for the line feed, 3 for "two" and 1 more
  // make 11. With "three" it is 16.
  EXPECT_EQ(cut.visibleCharacters, 11);
  EXPECT_EQ(whole.visibleCharacters, 16);
  // The preferred height includes the lines that were left out, so it tells how much room the
  // whole text needs.
  EXPECT_EQ(cut.preferredHeight, whole.preferredHeight);
  EXPECT_EQ(whole.triangles.vertices.size(), 4u * 16);
  EXPECT_GT(whole.triangles.indices.size(), cut.triangles.indices.size());
  // The first line stays even where it does not fit.
  EXPECT_EQ(TextLayout(text, {.cut = true}, {200, 1}).lines.size(), 1u);
}

TEST(TextLayout, PlacesAnImageOverAWideBlank) {
  TextLayout layout("ab\u2001c", {.size = 20}, {200, 40});
  // A unit has four corners, so unit 2, the blank, starts at vertex 8.
  auto at = [&](int unit) { return layout.triangles.vertices[unit * 4].position.x; };
  EXPECT_NEAR(at(2), Width("ab", {.size = 20}), 1);
  // The blank is as wide as the letters are high, 20 here, which leaves a square for the image.
  EXPECT_NEAR(at(3) - at(2), 20, 2);
}

TEST(TextLayout, CaretsFollowTheDirectionOfWriting) {
  // In Hebrew the first caret stands on the right. In the mixed text the Latin part runs from 0 to
  // 2, and then the end, 6, comes before 3. In the last case the tags take up units: the "a" ends
  // at 4 and the "b" at 9.
  struct {
    std::string text;
    std::vector<int> fromLeftToRight;  // carets
  } cases[] = {
      {"abc", {0, 1, 2, 3}},
      {"שלום", {4, 3, 2, 1, 0}},
      {"ab שלו", {0, 1, 2, 6, 5, 4, 3}},
      {"<b>a</b>b", {0, 4, 9}},
  };
  for (auto& c : cases) {
    TextLayout layout(c.text, {}, {300, 30});
    for (size_t i = 1; i < c.fromLeftToRight.size(); ++i) {
      int before = c.fromLeftToRight[i - 1], after = c.fromLeftToRight[i];
      EXPECT_LE(layout.carets[before].x, layout.carets[after].x) << c.text << " " << i;
    }
  }
  TextLayout two("one two", {}, {Width("one"), 100});
  EXPECT_EQ(two.carets[4].line, 1);
  // A point just to the right of a caret belongs to that caret.
  EXPECT_EQ(two.IndexAt({two.carets[2].x + 1, two.lines[0].bottom + 3}), 2);
  // Below the last line and far to the right, the end of the text is meant.
  EXPECT_EQ(two.IndexAt({500, two.lines[1].bottom - 30}), 7);
  TextLayout emoji("a😀", {}, {300, 30});
  EXPECT_EQ(emoji.IndexAt({300, 15}), 3) << "not between its two halves";
}

TEST(TextLayout, ALineToTheLeftShowsItsBeginningWhereItHasNoRoom) {
  for (auto alignment : {TextAlignment::MiddleLeft, TextAlignment::MiddleCentre}) {
    TextLayout line("كلمات كثيرة في سطر", {.alignment = alignment, .wrap = false}, {50, 30});
    // The line is wider than 50. Its beginning is on the right, so caret 0 keeps to the right edge
    // and the rest runs out on the left, whatever the alignment.
    EXPECT_NEAR(line.carets[0].x, 50, 1);
  }
}

/// Fonts with pictures for letters have none that can be drawn in a text.
TEST(Font, WhatNoFontHasIsShownAllTheSame) {
  // The second text is a code point for private use, for which fonts need not have a letter. It
  // must still take up room.
  for (std::string text : {"👑KING🫠", "\U000F1234"}) {
    EXPECT_GT(TextLayout(text, {}, {300, 40}).preferredWidth, 0) << text;
  }
}

TEST(Font, EveryScriptHasLetters) {
  for (std::string name : {"Łukasz Ðorđević",
                           "Ελένη",
                           "Дмитрий",
                           "Արամ",
                           "שרה",
                           "محمد علی",
                           "अर्जुन",
                           "মেঘ",
                           "ਗੁਰੂ",
                           "அருண்",
                           "తేజ",
                           "ಕಾವ್ಯ",
                           "മീര",
                           "නිමල්",
                           "สมชาย",
                           "ລາວ",
                           "မောင်",
                           "សុខា",
                           "བསྟན",
                           "გიორგი",
                           "አበበ",
                           "李小龙",
                           "さくらサクラ",
                           "김민준",
                           "ߒߞߏ",
                           "ᏣᎳᎩ",
                           "★→♥",
                           "e\u0301"}) {
    auto shaped = ShapeText(ReadPlainText(name, {}), *Font::Default(), 1);
    // Without this check an empty result would pass, as the loop would have nothing to look at.
    EXPECT_FALSE(shaped.glyphs.empty());
    // Glyph 0 is the one a font shows for a missing letter.
    for (auto& glyph : shaped.glyphs) EXPECT_NE(glyph.index, 0u) << name;
  }
}

/// Each change of style as {bold italic size colour}, where it differs from the text's own.
std::string Describe(const StyledText& text) {
  std::string shown;
  // Starting with the text's own style means that nothing is printed until a letter differs from
  // it.
  LetterStyle last = text.styles[0];
  for (size_t i = 0; i < text.units.size(); ++i) {
    LetterStyle now = text.styles[text.styleOf[i]];
    if (now != last) {
      shown += std::string("{") + (now.bold ? "b" : "") + (now.italic ? "i" : "");
      // The size is cut to a whole number, so 8.5 shows as 8.
      if (now.size != text.styles[0].size) shown += std::to_string(int(now.size));
      Colour8 c = now.colour;
      if (c != Colour8{}) {
        for (int channel : {c.r, c.g, c.b, c.a}) shown += "," + std::to_string(channel);
      }
      shown += "}";
    }
    last = now;
    // The cast keeps ASCII only, which is enough for the cases here.
    shown += static_cast<char>(text.units[i]);
  }
  return shown;
}

TEST(RichText, ReadsTagsAndShowsMalformedOnes) {
  // A return to the text's own style shows as {}, and a tag that closes at the very end leaves no
  // trace, as no letter follows it. Six digits of colour get an alpha of 255, eight bring their
  // own. A tag that is unknown, unclosed, wrongly nested or has an unusable value stays in the
  // text as it was written.
  struct {
    std::string text, shown;
  } cases[] = {
      {"a<b>b<i>c</i>d</b>e", "a{b}b{bi}c{b}d{}e"},
      {"<size=30>x<size=8.5>y</size></size>", "{30}x{8}y"},
      {"<color=#ff0000>x</color><color=#01020304>y</color>", "{,255,0,0,255}x{,1,2,3,4}y"},
      {"<color=red>x<b>y</b></color>z", "{,255,0,0,255}x{b,255,0,0,255}y{}z"},
      {"a < b > c", "a < b > c"},
      {"<b>x", "<b>x"},
      {"x</b>", "x</b>"},
      {"<b><i>x</b></i>", "{b}<i>x{}</i>"},
      {"<u>x</u> <b", "<u>x</u> <b"},
      {"<color=#ff00>x</color>", "<color=#ff00>x</color>"},
      {"<size=inf>x</size><size=-3>y</size>", "<size=inf>x</size><size=-3>y</size>"},
      {"<<b>x</b>", "<{b}x"},
  };
  for (auto& c : cases) {
    EXPECT_EQ(Describe(ReadRichText(c.text, {})), c.shown);
    // Read as plain text, the same input keeps its tags as letters and has a single style.
    EXPECT_EQ(Describe(ReadPlainText(c.text, {})), c.text);
  }
}

TEST(GlyphSheet, TextsOutliveAFullSheet) {
  auto draw = [](const TextLayout& layout) {
    Picture canvas(60, 20);
    Painter painter(canvas);
    painter.Begin();
    painter.Draw(layout.triangles, {.picture = layout.picture.get()});
    painter.End();
    // This copies the whole canvas from its first row on, so the rows must follow one another in
    // memory.
    return std::vector<Colour8>(canvas.Row(0), canvas.Row(0) + 60 * 20);
  };
  TextLayout old("old", {}, {60, 20}), other = old;
  auto before = draw(old);
  // Large letters in ever new sizes fill the sheet until a layout gets another picture. The limit
  // on the size ends the loop if that does not happen, and the next check then fails.
  for (float size = 150; other.picture == old.picture && size < 200; ++size) {
    other = TextLayout("ABCDEFGHIJKLMNOPQRSTUVWXYZ", {.size = size}, {60, 20});
  }
  EXPECT_NE(other.picture, old.picture);
  // The old layout still holds its own picture, so it must look the same after the change, and so
  // must the same text laid out anew.
  EXPECT_EQ(draw(old), before);
  EXPECT_EQ(draw(TextLayout("old", {}, {60, 20})), before);
}

TEST(DrawingFiles, ErrorsNameTheFile) {
  std::string damaged = testing::TempDir() + "damaged.png";
  // The file starts with the genuine PNG signature, so it fails only when its contents are read.
  std::ofstream(damaged) << "\x89PNG\r\n\x1a\n and nothing of use";
  for (std::string file : {damaged, testing::TempDir() + "missing.png", testing::TempDir()}) {
    // The plus turns both lambdas into plain function pointers. Without it they would have
    // different types and could not share a list.
    for (auto load : {+[](const std::string& f) { Picture::Load(f); },
                      +[](const std::string& f) { Font{f}; }}) {
      try {
        load(file);
        ADD_FAILURE() << file;
      } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find(file), std::string::npos) << error.what();
      }
    }
  }
}

}  // namespace
