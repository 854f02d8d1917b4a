/*
 * Draws meshes of images into small canvases and compares the pixels. The fixture turns a canvas
 * into text, one letter for each source pixel, so a case shows at a glance which part of the
 * picture landed where. The tests of sliced and filled images use it. The last two decode SVG
 * drawings and look at brightness instead, since smooth scaling mixes pixels.
 */
#include "engine/drawing/ImageMesh.h"

#include <gtest/gtest.h>

#include "engine/drawing/Painter.h"

namespace {

/// What stands where: each pixel of the source has a letter of its own.
struct ImageMeshTest : testing::Test {
  const std::string letters = "abcdefghi";
  Picture source{3, 3};

  ImageMeshTest() {
    // Without mixing, each drawn pixel has the exact colour of one source pixel and can be turned
    // back into its letter.
    source.filter = Picture::Filter::Nearest;
    source.border = {1, 1, 1, 1};
    // Rows count upwards, so 2 - i / 3 puts "abc" on top. Red starts at 10 to keep 0 for places
    // where nothing was drawn.
    for (int i = 0; i < 9; ++i) source.Set(i % 3, 2 - i / 3, {uint8_t(10 + i), 0, 0});
  }

  std::string Show(const Triangles& triangles, int width, int height) {
    Picture canvas(width, height);
    Painter painter(canvas);
    painter.Begin();
    painter.Draw(triangles, {.picture = &source});
    painter.End();
    std::string seen;
    for (int y = height - 1; y >= 0; --y) {
      for (int x = 0; x < width; ++x) {
        int red = canvas.At(x, y).r;
        // A colour that is not in the source makes at() throw, so a blended pixel cannot go
        // unnoticed.
        seen += red == 0 ? '.' : letters.at(red - 10);
      }
      seen += y > 0 ? "/" : "";
    }
    return seen;
  }
};

TEST_F(ImageMeshTest, TheBorderKeepsItsSizeWhereThereIsRoom) {
  // At scale 2 the borders take two pixels on each side: of five columns one is left for b, of
  // four rows none for d to f. In the area two wide they would need four, so they shrink to one,
  // in height as well.
  struct {
    Rect area;
    float scale;
    std::string seen;
  } cases[] = {
      {{0, 0, 5, 4}, 1, "abbbc/deeef/deeef/ghhhi"},
      {{0, 0, 5, 4}, 2, "aabcc/aabcc/gghii/gghii"},
      {{1, 1, 2, 2}, 1, "...../.ac../.gi../....."},
      {{0, 0, 2, 4}, 2, "ac.../df.../df.../gi..."},  // half the room, so half the border
      {{0, 0, 0, 4}, 1, "...../...../...../....."},
  };
  for (auto& c : cases) {
    Triangles triangles;
    AddSlicedImage(triangles, c.area, ImagePart::Whole(source), {}, c.scale);
    EXPECT_EQ(Show(triangles, 5, 4), c.seen) << c.area.width << " x " << c.area.height;
  }
}

TEST_F(ImageMeshTest, FillsFromNothingToAll) {
  // A pixel shows once its centre is covered: 0.7 of three columns is 2.1, so two appear. The
  // turning fills start at the top middle; 0.45 is 162 degrees, past the corner i at 135 but short
  // of h at 180. Amounts above 1 count as 1.
  struct {
    ImageFill fill;
    float amount;
    std::string seen;
  } cases[] = {
      {ImageFill::LeftToRight, 0.7f, "ab./de./gh."},
      {ImageFill::RightToLeft, 0.4f, "..c/..f/..i"},
      {ImageFill::Upwards, 0.4f, ".../.../ghi"},
      {ImageFill::Downwards, 0.7f, "abc/def/..."},
      {ImageFill::Clockwise, 0.2f, ".bc/.../..."},
      {ImageFill::Clockwise, 0.45f, ".bc/.ef/..i"},
      {ImageFill::CounterClockwise, 0.45f, "a../d../g.."},
      {ImageFill::Clockwise, 1, "abc/def/ghi"},
      {ImageFill::Clockwise, 0, ".../.../..."},
      {ImageFill::LeftToRight, 7, "abc/def/ghi"},
  };
  for (auto& c : cases) {
    Triangles triangles;
    AddFilledImage(triangles, {0, 0, 3, 3}, ImagePart::Whole(source), {}, c.fill, c.amount);
    EXPECT_EQ(Show(triangles, 3, 3), c.seen) << int(c.fill) << " " << c.amount;
  }
}

TEST(Picture, DrawingsAreMadeForDenseScreensAndShownSmallTheyStayEven) {
  Picture stripes = Picture::Decode(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="2" data-border="1 2 3 4.5">
         <rect width="8" height="2" fill="#fff"/><rect width="8" height="1" fill="#000"/></svg>)",
      "stripes");
  EXPECT_EQ(stripes.Size(), (Vector2{8, 2}));
  // Size is in units of the drawing, Width in pixels. A density of 1, as below, makes them equal.
  EXPECT_GT(stripes.Width(), 8);
  EXPECT_EQ(stripes.border, (Border{1, 2, 3, 4.5f}));
  const Picture large = Picture::Decode(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="2" data-density="1"></svg>)",
      "");
  EXPECT_EQ(large.Width(), 8);
  EXPECT_EQ(large.Size(), (Vector2{8, 2}));

  Picture canvas(4, 1);
  Painter painter(canvas);
  painter.Begin();
  Triangles triangles;
  // The drawing shrinks to half, so each canvas pixel covers as much white as black and must come
  // out in the middle, near 127.
  AddImage(triangles, {0, 0, 4, 1}, ImagePart::Whole(stripes), {});
  painter.Draw(triangles, {.picture = &stripes});
  painter.End();
  EXPECT_NEAR(canvas.At(2, 0).r, 127, 2);
}

TEST(Picture, WhatIsTransparentLendsEdgesNoDarkness) {
  Picture rhombus = Picture::Decode(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40">
         <polygon points="0,20 20,10 40,20 20,30" fill="#fff"/></svg>)",
      "rhombus");
  Picture canvas(20, 20);
  Painter painter(canvas);
  // White on white: if the colour of transparent pixels leaked into the edges, they would turn
  // darker than the ground.
  painter.Begin({1, 1, 1, 1});
  Triangles triangles;
  // The odd offset and size make the samples fall between the pixels of the picture.
  AddImage(triangles, {0.3f, 0.3f, 19, 19}, ImagePart::Whole(rhombus), {});
  painter.Draw(triangles, {.picture = &rhombus});
  painter.End();
  for (int y = 0; y < 20; ++y) {
    for (int x = 0; x < 20; ++x) EXPECT_GE(canvas.At(x, y).r, 250) << x << ' ' << y;
  }
}

}  // namespace
