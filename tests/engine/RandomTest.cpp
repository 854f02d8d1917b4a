/*
 * Checks that draws are spread evenly, repeat with the same seed and survive extreme, empty and
 * reversed ranges.
 */
#include "engine/language/Random.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

namespace {

TEST(Random, DrawsEveryNumberOfItsRangeAboutEquallyOften) {
  Random::Seed(1);
  std::vector<int> counts(7);
  // The upper end is left out: draws of -3 to 3 become places 0 to 6, and at() would throw for a
  // 4.
  for (int i = 0; i < 7000; ++i) ++counts.at(Random::Range(-3, 4) + 3);
  for (int count : counts) EXPECT_NEAR(count, 1000, 150);

  double sum = 0;
  for (int i = 0; i < 1000; ++i) {
    float value = Random::Range(2.0f, 4.0f);
    ASSERT_TRUE(value >= 2 && value <= 4);
    sum += value;
  }
  EXPECT_NEAR(sum / 1000, 3, 0.1);
}

TEST(Random, IsRepeatableAndHasNoBadRange) {
  Random::Seed(7);
  int first = Random::Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
  Random::Seed(7);
  EXPECT_EQ(Random::Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()), first);
  EXPECT_EQ(Random::Range(5, 5), 5);
  EXPECT_EQ(Random::Range(5, -5), 5);
}

}  // namespace
