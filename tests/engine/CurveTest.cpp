/*
 * Builds small curves, samples them at chosen times and compares the values. The first two tests
 * make their keys in code and look at jumps, ends and bends. The last one sends JSON text through
 * ContentFile and the loader, then checks both the keys it got and a sampled value.
 */
#include "engine/animation/Curve.h"

#include <limits>

#include "engine/content/ContentFile.h"
#include "support/EngineTest.h"

namespace {

using Key = Curve::Key;

TEST(CurveTest, HoldsItsEndsAndJumpsAtExactlyTheTime) {
  // The smallest step away from 0, so its negative is the last moment before the first key.
  constexpr float kSmallest = std::numeric_limits<float>::denorm_min();
  const Curve instant = Curve::Linear({0, 0}, {0, 1});
  // Two keys share time 2: just before it the value is still 20, at exactly 2 it is 50. From there
  // it falls to 30 at time 4, which gives 40 at time 3.
  const Curve steps{{{1, 10}, {2, 20}, {2, 50}, {4, 30}}};
  struct Case {
    const Curve& curve;
    float time, value;
  } cases[] = {
      {instant, -kSmallest, 0}, {instant, 0, 1},
      {instant, 5, 1},          {steps, -100, 10},
      {steps, 1.5f, 15},        {steps, std::nextafter(2.f, 0.f), 20},
      {steps, 2, 50},           {steps, 3, 40},
      {steps, 4, 30},           {steps, std::numeric_limits<float>::infinity(), 30},
  };
  for (const Case& c : cases) EXPECT_FLOAT_EQ(c.curve.At(c.time), c.value) << c.time;
  EXPECT_EQ(steps.Duration(), 4);
  EXPECT_EQ(Curve().At(1), 0);
  EXPECT_EQ(Curve().Duration(), 0);
}

TEST(CurveTest, BendsDecideHowItPassesAKey) {
  Curve ease = Curve::EaseInOut({0, 0}, {2, 10});
  EXPECT_LT(ease.At(0.02f), 0.01f);
  EXPECT_FLOAT_EQ(ease.At(1), 5);
  EXPECT_GT(ease.At(1.98f), 9.99f);

  // The way just before and after the key in the middle.
  auto slopes = [](Curve::Bend bend, float last) {
    Curve curve{{{0, 0}, {1, 1, bend}, {2, last}}};
    // A difference over 0.01, times 100, is the slope. With 4 as the last value the straight parts
    // rise by 1 and 3, and Smooth passes the key at 2 on both sides.
    return Vector2{curve.At(1) - curve.At(0.99f), curve.At(1.01f) - curve.At(1)} * 100;
  };
  EXPECT_NEAR(slopes(Curve::Bend::Corner, 4).x, 1, 0.01f);
  EXPECT_NEAR(slopes(Curve::Bend::Corner, 4).y, 3, 0.01f);
  EXPECT_NEAR(slopes(Curve::Bend::Smooth, 4).x, 2, 0.05f);
  EXPECT_NEAR(slopes(Curve::Bend::Smooth, 4).y, 2, 0.05f);
  EXPECT_NEAR(slopes(Curve::Bend::Smooth, 0).x, 0, 0.1f) << "a peak";
  EXPECT_NEAR(slopes(Curve::Bend::Flat, 4).y, 0, 0.1f);
}

struct CurveContentTest : EngineTest {
  Curve Read(const std::string& text) {
    ContentFile file({"curve.json", text});
    Curve curve;
    Content<Curve>::Load(curve, file.Value());
    return curve;
  }
};

TEST_F(CurveContentTest, ContentListsTheKeys) {
  Curve read = Read(R"([[0, 1], [0.5, 2, "Smooth"], [0.5, 3], [1, 4, "Flat"]])");
  ASSERT_EQ(read.keys.size(), 4u);
  EXPECT_EQ(read.keys[1].bend, Curve::Bend::Smooth);
  EXPECT_EQ(read.At(0.5f), 3);
  // Times may repeat, as 0.5 does above, but may not go back.
  EXPECT_THROW(Read("[[1, 0], [0.5, 1]]"), ContentError);
  EXPECT_THROW(Read("[[1]]"), ContentError);
}

}  // namespace
