/*
 * Checks when pixels that are made on demand come into being and when they are let go. Show plays
 * whole frames with one picture through a painter, and the tests compare the number of frames with
 * what the picture's maker has counted. One painter draws onto a plain picture, another onto a
 * target that can hold a frame back until its pixels are there. The last test loads files and SVG
 * text and checks that asking for a size or a half leaves the full-sized pixels unmade.
 */
#include "engine/drawing/PixelStock.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

/// Counts how often its pixels are made.
struct Late {
  int made = 0;
  // The maker keeps the address of this very struct, so a copied or moved one would go on counting
  // in the old place.
  Picture picture{1, 1, [this](Colour8* pixels) {
                    ++made;
                    *pixels = {9, 9, 9, 255};
                  }};
  bool AreThere() const { return picture.Late()->AreThere(); }
};

Triangles Everywhere() {
  Triangles all;
  all.AddRect({0, 0, 2, 2}, {0, 0, 1, 1}, {});
  return all;
}

// Each round is a whole frame from Begin to End, since pictures age by frames.
void Show(Painter& painter, const Picture& picture, int frames = 1) {
  for (int i = 0; i < frames; ++i) {
    painter.Begin();
    painter.Draw(Everywhere(), {.picture = &picture});
    painter.End();
  }
}

TEST(PixelStockTest, PixelsComeWithTheFrameThatShowsThemAndGoAWhileAfterTheLast) {
  Late first, second;
  Picture canvas(2, 2);
  {
    Painter painter(canvas);
    Show(painter, first.picture, 1000);
    EXPECT_EQ(first.made, 1);
    EXPECT_EQ(canvas.At(1, 1).r, 9);
    Show(painter, second.picture, 10);
    EXPECT_TRUE(first.AreThere()) << "it may come back any moment";
    // These are 400 frames without the first picture; the ten before were too few to drop it.
    for (int i = 0; i < 200; ++i) {
      Show(painter, second.picture);
      Show(painter, second.picture.Half());  // so that each frame is painted
    }
    EXPECT_FALSE(first.AreThere());
    EXPECT_TRUE(second.AreThere());

    Show(painter, first.picture);
    EXPECT_EQ(first.made, 2);
    // Drops the second at once, though it was shown only one frame ago.
    painter.FreeUnused();
    EXPECT_TRUE(first.AreThere());
    EXPECT_FALSE(second.AreThere());
  }
  EXPECT_FALSE(first.AreThere()) << "nobody paints it any more";
}

/// Shows frames as a window does, and counts them.
struct Unhurried : PaintTarget {
  // The count lives in the test, which can still read it after the painter has taken over this
  // target.
  explicit Unhurried(int& shown) : shown(shown) {}
  Vector2 Size() const override { return {2, 2}; }
  bool IsReady(const PaintFrame& frame) override { return pixels.IsReady(frame, nullptr); }
  void Show(const PaintFrame&) override { ++shown; }
  Picture Capture(const PaintFrame&) override { return {1, 1}; }
  int& shown;
  PixelStock pixels;
};

TEST(PixelStockTest, InAWindowTheLastFrameStaysUntilTheNextHasItsPixels) {
  int shown = 0;
  std::promise<void> permission;
  // Permission comes only after the two frames below, so they would hang if the painting thread
  // itself waited for the maker. A promise gives its future once, so a second run of the maker
  // would throw.
  Picture slow(1, 1, [&](Colour8*) { permission.get_future().wait(); });
  Painter painter(std::make_unique<Unhurried>(shown));
  Show(painter, slow, 2);
  EXPECT_EQ(shown, 0);
  permission.set_value();
  while (shown == 0) Show(painter, slow);

  const Picture damaged(1, 1, [](Colour8*) { throw std::runtime_error("damaged"); });
  EXPECT_THROW(Show(painter, damaged, 100), std::runtime_error);
  EXPECT_NO_THROW(Show(painter, damaged));
  // The loop above ended at 1, so of all the frames with the damaged picture just one was shown.
  EXPECT_EQ(shown, 2);
}

TEST(PixelStockTest, FilesTellTheirSizeAndGiveEachHalfByItself) {
  const std::string file = testing::TempDir() + "stripes.png";
  Picture stripes(50, 37);
  for (int i = 0; i < 50 * 37; ++i) stripes.Set(i % 50, i / 50, {std::uint8_t(i), 20, 7, 255});
  stripes.SavePng(file);
  const Picture painting = Picture::Load(file);
  const Picture& quarter = painting.Half().Half();
  // Halves round up: 50 by 37 becomes 25 by 19 and then 13 by 10.
  EXPECT_TRUE(std::equal(quarter.Row(0), quarter.Row(0) + 13 * 10, stripes.Half().Half().Row(0)));
  EXPECT_FALSE(painting.Late()->AreThere());

  for (const char* size :
       {R"(width="6" height="10")", R"(width="6px" height="10px")",
        R"(height="10" viewBox="0 0 6 10" width="6")", R"(viewBox="0 0 6 10")"}) {
    const Picture drawing = Picture::Decode(
        "<svg xmlns=\"http://www.w3.org/2000/svg\" " + std::string(size) +
            "><rect stroke-width=\"3\" width=\"6\" height=\"5\" fill=\"#f00\"/></svg>",
        "flag");
    EXPECT_EQ(drawing.Size(), (Vector2{6, 10})) << size;
    const Picture& small = drawing.Half().Half();
    // The rectangle fills the upper half of the drawing and rows count from below, so row 7 is red
    // and row 2 empty.
    EXPECT_EQ(small.At(3, 7), (Colour8{255, 0, 0, 255})) << size;
    EXPECT_EQ(small.At(3, 2).a, 0) << size;
    EXPECT_FALSE(drawing.Late()->AreThere()) << size;
  }
}

}  // namespace
