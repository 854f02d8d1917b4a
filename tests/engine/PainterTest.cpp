/*
 * Paints rectangles and triangle fans onto small canvases and compares the pixels as letters, or
 * counts what reaches a PaintTarget. A frame runs from Begin through Draw and the clips to End,
 * and the canvas or target is looked at after that. PainterTest begins a frame in its constructor,
 * so its tests can draw at once. CountingTest adds a second painter whose target counts frames and
 * triangles, which shows when work is skipped.
 */
#include "engine/drawing/Painter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <limits>
#include <numbers>

#include "engine/drawing/PaintTarget.h"

namespace {

using Blend = Brush::Blend;

// With the default colour and texture area, a picture appears whole and in its own colours.
Triangles Rectangle(Rect area, Colour8 colour = {}, Rect texture = {0, 0, 1, 1}) {
  Triangles triangles;
  triangles.AddRect(area, texture, colour);
  return triangles;
}

/// Each letter is a pixel: black, white, red, green, blue or something else. The top row first.
std::string Letters(const Picture& picture) {
  const std::pair<Colour8, char> names[] = {{{0, 0, 0}, '.'},
                                            {{255, 255, 255}, 'W'},
                                            {{255, 0, 0}, 'R'},
                                            {{0, 255, 0}, 'G'},
                                            {{0, 0, 255}, 'B'}};
  std::string letters;
  // Row 0 is the lowest, so going down from the last row makes the text read like the picture.
  for (int y = picture.Height() - 1; y >= 0; --y) {
    for (int x = 0; x < picture.Width(); ++x) {
      char letter = '?';
      for (auto& [colour, name] : names) letter = colour == picture.At(x, y) ? name : letter;
      letters += letter;
    }
    letters += y > 0 ? "/" : "";
  }
  return letters;
}

struct PainterTest : testing::Test {
  // Has to come before the painter, which is built on it.
  Picture canvas{6, 4};
  Painter painter{canvas};
  Picture corners{2, 2};  // R G over W B

  PainterTest() {
    corners.Set(0, 0, {255, 255, 255});
    corners.Set(1, 0, {0, 0, 255});
    corners.Set(0, 1, {255, 0, 0});
    corners.Set(1, 1, {0, 255, 0});
    painter.Begin();
  }
};

TEST_F(PainterTest, PicturesStandUprightFromTheLowerLeft) {
  painter.Draw(Rectangle({1, 0, 2, 2}), {.picture = &corners});
  // The texture area starts at 0.5 and is 0.5 wide, so just the right column, G over B, is seen.
  painter.Draw(Rectangle({4, 2, 1, 2}, {}, {0.5f, 0, 0.5f, 1}), {.picture = &corners});
  painter.End();
  EXPECT_EQ(Letters(canvas), "....G./....B./.RG.../.WB...");

  // The picture was already drawn once, so the second frame also shows that changed pixels are
  // picked up.
  corners.Set(0, 0, {0, 0, 0});
  painter.Begin({0, 0, 1, 1});
  painter.Draw(Rectangle({0, 0, 2, 2}), {.picture = &corners}, {.origin = {2, 1, 0}});
  painter.End();
  EXPECT_EQ(Letters(canvas), "BBBBBB/BBRGBB/BB.BBB/BBBBBB");
}

TEST_F(PainterTest, ColoursMix) {
  // On a grey of 100, red 200 at half alpha gives 100 + (200 - 100) / 2 = 150, and with additive
  // blending 100 + 200 / 2 = 200. Sums above 255 stop there, and a tint may exceed 1.
  struct {
    Colour8 vertex;
    Brush brush;
    Colour8 onGrey;
  } cases[] = {
      {{255, 0, 0, 255}, {}, {255, 0, 0}},
      {{255, 0, 0, 0}, {}, {100, 100, 100}},
      {{200, 0, 100, 128}, {}, {150, 50, 100}},
      {{200, 0, 100, 128}, {.blend = Blend::Additive}, {200, 100, 150}},
      {{200, 0, 100, 255}, {.blend = Blend::Additive}, {255, 100, 200}},
      {{100, 200, 100, 255}, {.tint = {2, 2, 0.5f, 1}}, {200, 255, 50}},
  };
  for (auto& c : cases) {
    painter.Begin(Colour(Colour8{100, 100, 100}));
    painter.Draw(Rectangle({0, 0, 6, 4}, c.vertex), c.brush);
    painter.End();
    Colour8 seen = canvas.At(3, 2);
    // An alpha of 128 is slightly more than half of 255, so a difference of 1 is allowed.
    EXPECT_NEAR(seen.r, c.onGrey.r, 1);
    EXPECT_NEAR(seen.g, c.onGrey.g, 1);
    EXPECT_NEAR(seen.b, c.onGrey.b, 1);
    EXPECT_EQ(seen.a, 255);
  }
}

TEST_F(PainterTest, ClipsNest) {
  painter.PushClip({1, 1, 4, 2});
  // A clip is cut with the one around it: x from 1 to 5 and from 0 to 3 leaves columns 1 and 2.
  // Popping brings back the outer clip, so the green one reaches column 4 but not 5.
  painter.PushClip({0, 0, 3, 4});
  painter.Draw(Rectangle({0, 0, 6, 4}, {255, 0, 0}), {});
  painter.PopClip();
  painter.Draw(Rectangle({4, 0, 6, 4}, {0, 255, 0}), {});
  painter.PushClip({0, 3, 6, 1});  // nothing is left of it
  painter.Draw(Rectangle({0, 0, 6, 4}), {});
  painter.PopClip();
  painter.PopClip();
  painter.Draw(Rectangle({5, 0, 1, 1}, {0, 0, 255}), {});
  painter.End();
  EXPECT_EQ(Letters(canvas), "....../.RR.G./.RR.G./.....B");
}

/// Tells what it was asked to show.
struct Counting : PaintTarget {
  // These refer to variables of the test, since the painter owns the target and the test needs to
  // read the counts.
  int &triangles, &frames;
  bool& intact;
  Counting(int& triangles, int& frames, bool& intact)
      : triangles(triangles), frames(frames), intact(intact) {}
  Vector2 Size() const override { return {6, 4}; }
  void Show(const PaintFrame& frame) override {
    ++frames;
    // Holds the count of the latest frame, while frames adds up.
    triangles = 0;
    for (const PaintBatch& batch : frame.batches) triangles += int(batch.indices.size()) / 3;
  }
  bool StillShows() const override { return intact; }
  Picture Capture(const PaintFrame&) override { return {1, 1}; }
};

struct CountingTest : PainterTest {
  // Declared before the painter, so that they outlive the target that refers to them.
  int triangles = 0, frames = 0;
  bool intact = true;
  Painter counted{std::make_unique<Counting>(triangles, frames, intact)};
};

TEST_F(CountingTest, OnlyWhatReachesIntoTheClipIsPainted) {
  // The clip spans x from 1 to 4 and y from 1 to 3. An area starting at 4.5 or ending at 0.5
  // misses it and sends no triangles, while a huge one with all corners outside still needs both.
  struct {
    Rect area;
    int painted;
  } cases[] = {
      {{2, 2, 1, 1}, 2},      {{-9, -9, 90, 90}, 2},  // all corners lie outside
      {{-9, 1.5f, 90, 1}, 2}, {{4.5f, 0, 9, 9}, 0},  {{-9, 0, 9.5f, 9}, 0},
      {{0, 3.5f, 6, 9}, 0},   {{0, -9, 6, 9.5f}, 0},
  };
  for (auto& [area, painted] : cases) {
    counted.Begin();
    counted.PushClip({1, 1, 3, 2});
    counted.Draw(Rectangle(area), {});
    counted.End();
    EXPECT_EQ(triangles, painted) << area.x << ", " << area.y;
  }
}

TEST_F(CountingTest, AFrameThatEqualsTheLastOneIsNotPaintedAgain) {
  std::vector<Rect> places{{0, 0, 2, 2}, {2, 0, 2, 2}};
  Brush brush{.picture = &corners};
  Colour background;
  float clip = 6;
  // Draws the whole frame anew each time and tells from the frame count whether it reached the
  // target.
  auto isPainted = [&] {
    const int before = frames;
    counted.Begin(background);
    counted.PushClip({0, 0, clip, 4});
    for (Rect place : places) counted.Draw(Rectangle(place), brush);
    counted.PopClip();
    counted.End();
    return frames > before;
  };
  EXPECT_TRUE(isPainted());
  EXPECT_FALSE(isPainted());
  // The changes build on each other, so their order matters: the second place must move before it
  // is removed, and the picture must change while something still shows it.
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"a place", [&] { places[1].x = 3; }},
      {"one less", [&] { places.pop_back(); }},
      {"a colour", [&] { brush.tint.g = 0.5f; }},
      {"a pixel",
       [&] {
         corners.Set(1, 1, {1, 2, 3});
       }},
      {"the blending", [&] { brush.blend = Blend::Additive; }},
      {"the clip", [&] { clip = 1; }},
      {"the background", [&] { background.r = 0; }},
      {"another picture at the same address", [&] { corners = Picture(2, 2); }},
      {"nothing left", [&] { places.clear(); }},
  };
  for (const auto& [what, change] : changes) {
    change();
    // A change must be painted once, and the same frame after it must be skipped again.
    EXPECT_TRUE(isPainted()) << what;
    EXPECT_FALSE(isPainted()) << what;
  }
  // The frame is the same, but a target that no longer shows it needs it again.
  intact = false;  // the window was covered, for example
  EXPECT_TRUE(isPainted());
}

TEST_F(PainterTest, WhatOthersDidToACanvasIsPaintedOver) {
  for (int i = 0; i < 2; ++i) {
    painter.Begin({1, 0, 0, 1});
    painter.End();
    EXPECT_EQ(Letters(canvas), "RRRRRR/RRRRRR/RRRRRR/RRRRRR");
    // Comes after the check, so the second round begins the same frame on a canvas that no longer
    // shows it, and may not skip it.
    canvas.Set(0, 0, {0, 0, 255});
  }
}

TEST_F(PainterTest, TexturesRepeat) {
  // Keeps the colours unmixed, so that each pixel has a letter.
  corners.filter = Picture::Filter::Nearest;
  // Three pictures across 6 pixels and two over 4 make each picture 2 x 2 pixels. Starting at 0.5
  // in height puts the upper row, R G, at the bottom.
  const Triangles pattern = Rectangle({0, 0, 6, 4}, {}, {-1, 0.5f, 3, 2});
  painter.Draw(pattern, {.picture = &corners});
  painter.End();
  EXPECT_EQ(Letters(canvas), "WBWBWB/RGRGRG/WBWBWB/RGRGRG");
  painter.Begin();  // the same cuts serve another place
  painter.Draw(pattern, {.picture = &corners}, {.origin = {1, -1, 0}});
  painter.End();
  EXPECT_EQ(Letters(canvas), "....../.WBWBW/.RGRGR/.WBWBW");
}

TEST_F(CountingTest, OfRepeatedTexturesOnlyWhatIsSeenIsPainted) {
  counted.Begin();
  // Each of the 100 repeats is 6 wide, as wide as the target, so one of them fills the view and
  // the others lie outside.
  counted.Draw(Rectangle({-300, 0, 600, 4}, {}, {0, 0, 100, 1}), {.picture = &corners});
  counted.End();
  EXPECT_GE(triangles, 2);
  EXPECT_LT(triangles, 20) << "of 400";
}

TEST(PainterCoverage, NeighboursNeitherOverlapNorLeaveGaps) {
  Picture canvas(64, 64);
  Painter painter(canvas);
  painter.Begin();
  // With additive blending a pixel painted twice would be 200 and a missed one 0, so any flaw
  // along the shared edges shows.
  Triangles fan;  // twelve triangles around a middle between pixels
  fan.vertices.push_back({{31.3f, 32.6f}, {100, 100, 100}, {}});
  for (int i = 0; i < 12; ++i) {
    float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 6;
    fan.vertices.push_back(
        {Vector2{32, 32} + Vector2{std::cos(angle), std::sin(angle)} * 90, {100, 100, 100}, {}});
    // The remainder leads the last triangle back to the first outer vertex. The radius of 90 takes
    // the fan well past the canvas corners, about 45 from its middle.
    fan.indices.insert(fan.indices.end(), {0, i + 1, (i + 1) % 12 + 1});
  }
  painter.Draw(fan, {.blend = Blend::Additive});
  painter.End();
  int wrong = 0;
  for (int y = 0; y < 64; ++y) {
    for (int x = 0; x < 64; ++x) wrong += canvas.At(x, y) != Colour8{100, 100, 100};
  }
  EXPECT_EQ(wrong, 0);
}

TEST_F(PainterTest, ImpossiblePlacesDrawNothing) {
  float nan = std::numeric_limits<float>::quiet_NaN(), far = 1e30f;
  // Each impossible area is tried as a place, as a texture area on a rectangle without size and as
  // a clip. None may leave a mark or upset the frame.
  for (Rect area : {Rect{nan, 0, 5, 5}, Rect{far, 0, far, 5}, Rect{0, 0, nan, nan}}) {
    painter.Draw(Rectangle(area), {});
    painter.Draw(Rectangle({0, 0, 0, 0}, {}, area), {.picture = &corners});
    painter.PushClip(area);
    painter.PopClip();
  }
  painter.End();
  EXPECT_EQ(Letters(canvas), "....../....../....../......");
}

}  // namespace
