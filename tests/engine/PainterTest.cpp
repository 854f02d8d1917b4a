#include "engine/drawing/Painter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>

#include "engine/drawing/PaintTarget.h"

namespace {

using Blend = Brush::Blend;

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
  painter.Draw(Rectangle({4, 2, 1, 2}, {}, {0.5f, 0, 0.5f, 1}), {.picture = &corners});
  painter.End();
  EXPECT_EQ(Letters(canvas), "....G./....B./.RG.../.WB...");

  corners.Set(0, 0, {0, 0, 0});
  painter.Begin({0, 0, 1, 1});
  painter.Draw(Rectangle({0, 0, 2, 2}), {.picture = &corners}, {.origin = {2, 1, 0}});
  painter.End();
  EXPECT_EQ(Letters(canvas), "BBBBBB/BBRGBB/BB.BBB/BBBBBB");
}

TEST_F(PainterTest, ColoursMix) {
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
    EXPECT_NEAR(seen.r, c.onGrey.r, 1);
    EXPECT_NEAR(seen.g, c.onGrey.g, 1);
    EXPECT_NEAR(seen.b, c.onGrey.b, 1);
    EXPECT_EQ(seen.a, 255);
  }
}

TEST_F(PainterTest, ClipsNest) {
  painter.PushClip({1, 1, 4, 2});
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

TEST_F(PainterTest, OnlyWhatReachesIntoTheClipIsPainted) {
  struct Counting : PaintTarget {
    int& triangles;
    explicit Counting(int& triangles) : triangles(triangles) {}
    Vector2 Size() const override { return {6, 4}; }
    void Begin(Colour8) override {}
    void Fill(const PaintBatch& batch) override { triangles += int(batch.indices.size()) / 3; }
    void End() override {}
    Picture Capture() override { return {1, 1}; }
  };
  struct {
    Rect area;
    int painted;
  } cases[] = {
      {{2, 2, 1, 1}, 2},      {{-9, -9, 90, 90}, 2},  // all corners lie outside
      {{-9, 1.5f, 90, 1}, 2}, {{4.5f, 0, 9, 9}, 0},  {{-9, 0, 9.5f, 9}, 0},
      {{0, 3.5f, 6, 9}, 0},   {{0, -9, 6, 9.5f}, 0},
  };
  for (auto& [area, painted] : cases) {
    int triangles = 0;
    Painter counted(std::make_unique<Counting>(triangles));
    counted.Begin();
    counted.PushClip({1, 1, 3, 2});
    counted.Draw(Rectangle(area), {});
    counted.End();
    EXPECT_EQ(triangles, painted) << area.x << ", " << area.y;
  }
}

TEST_F(PainterTest, TexturesRepeat) {
  corners.filter = Picture::Filter::Nearest;
  painter.Draw(Rectangle({0, 0, 6, 4}, {}, {-1, 0.5f, 3, 2}), {.picture = &corners});
  painter.End();
  EXPECT_EQ(Letters(canvas), "WBWBWB/RGRGRG/WBWBWB/RGRGRG");
}

TEST(PainterCoverage, NeighboursNeitherOverlapNorLeaveGaps) {
  Picture canvas(64, 64);
  Painter painter(canvas);
  painter.Begin();
  Triangles fan;  // twelve triangles around a middle between pixels
  fan.vertices.push_back({{31.3f, 32.6f}, {100, 100, 100}, {}});
  for (int i = 0; i < 12; ++i) {
    float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 6;
    fan.vertices.push_back(
        {Vector2{32, 32} + Vector2{std::cos(angle), std::sin(angle)} * 90, {100, 100, 100}, {}});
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
