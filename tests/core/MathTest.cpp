/*
 * Checks edge cases of the rectangle, vector and interpolation helpers, mainly where float
 * arithmetic would give a slightly wrong or unusable result.
 */
#include <gtest/gtest.h>

#include <limits>

#include "core/math/MathUtils.h"
#include "core/math/RectExtensions.h"
#include "core/math/VectorExtensions.h"

namespace {

TEST(RectExtensions, TellsWhatLiesInARectangleAndWhereWaysLeaveIt) {
  const Rect area{0, 0, 10, 10};
  EXPECT_TRUE(RectExtensions::Contains(area, {1, 1, 5, 5}));
  EXPECT_FALSE(RectExtensions::Contains(area, area));  // its far edges lie outside
  EXPECT_TRUE(RectExtensions::ContainsPartial(area, {5, 5, 10, 10}));
  // This strip crosses the area, but none of its corners lies inside.
  EXPECT_FALSE(RectExtensions::ContainsPartial(area, {-1, 4, 20, 2}));

  struct Way {
    Vector2 start, end, leaves;
  };
  // A way that ends inside gives its own end. The last one runs 20 across and 10 up: it meets x =
  // 10 after a quarter, at 5 + 10 / 4 = 7.5.
  for (const Way& way : {Way{{5, 5}, {15, 5}, {10, 5}},
                         {{5, 5}, {8, 8}, {8, 8}},
                         {{5, 5}, {5, -5}, {5, 0}},
                         {{5, 5}, {25, 15}, {10, 7.5f}}}) {
    EXPECT_EQ(RectExtensions::ProjectToEdge(area, way.start, way.end), way.leaves);
  }
}

TEST(VectorExtensions, ForgiveWhatArithmeticLeaves) {
  constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();
  constexpr float kInfinity = std::numeric_limits<float>::infinity();
  // The tolerance grows with the numbers: 0.5 is little beside a million, while 0.00001 is too
  // much beside 1.
  EXPECT_TRUE(VectorExtensions::Approximately({1'000'000, 0}, {1'000'000.5f, 0}));
  EXPECT_FALSE(VectorExtensions::Approximately({1, 0}, {1.00001f, 0}));
  EXPECT_EQ(VectorExtensions::Validate({kNaN, kInfinity, 1}), (Vector3{0, kInfinity, 1}));
}

TEST(MathUtils, GoesFromOneNumberToAnother) {
  // Halves go to the even neighbour: 2.5 becomes 2, and 3.5 becomes 4.
  EXPECT_EQ(MathUtils::Lerp(0, 5, 0.5f), 2);
  EXPECT_EQ(MathUtils::Lerp(0, 7, 0.5f), 4);
  // A float can't hold each whole number above 16,777,216, so the sum needs more precision.
  EXPECT_EQ(MathUtils::Lerp(20'000'000, 20'000'003, 0.4f), 20'000'001);
  EXPECT_EQ(MathUtils::Lerp(0, 20'000'001, 1), 20'000'001);
  constexpr std::int64_t kMost = std::numeric_limits<std::int64_t>::max();
  // Even a double would round this number, so the end has to come out exactly.
  EXPECT_EQ(MathUtils::Lerp(std::int64_t(), kMost - 1, 1), kMost - 1);
  // The position is limited to 1; otherwise the result would be 5.
  EXPECT_EQ(MathUtils::Lerp(1.0f, 3.0f, 2), 3);
  MathUtils::FloatFromTo glide{0, 10, 2};
  // The glide slows towards its end: 10 * (1 - 0.5 * 0.5) = 7.5. Positions outside 0 to 1 give the
  // nearer end.
  EXPECT_EQ(glide.Evaluate(0.5f), 7.5f);
  EXPECT_EQ(glide.Evaluate(-1), 0);
  EXPECT_EQ(glide.Evaluate(2), 10);
}

}  // namespace
