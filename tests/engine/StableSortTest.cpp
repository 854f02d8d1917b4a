/*
 * Checks that StableSort keeps equal elements in order, and that it copes with rules that
 * contradict themselves or throw. A rule may answer with a number, as the difference of two keys,
 * or with a bool that says whether the first goes before the second.
 */
#include "engine/language/StableSort.h"

#include <gmock/gmock.h>

#include <memory>
#include <random>
#include <stdexcept>
#include <string>

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

TEST(StableSort, KeepsTheOrderOfWhatComparesAlike) {
  std::vector<std::string> words{"b2", "a1", "b1", "c1", "a2", "a0", "b0"};
  // Only the letters are compared, so "b2", "b1", "b0" stay in this order.
  StableSort(words, [](const std::string& a, const std::string& b) { return a[0] - b[0]; });
  EXPECT_THAT(words, ElementsAre("a1", "a2", "a0", "b2", "b1", "b0", "c1"));
  StableSort(words, [](const std::string& a, const std::string& b) { return a[1] > b[1]; });
  EXPECT_THAT(words, ElementsAre("a2", "b2", "a1", "b1", "c1", "a0", "b0"));
  StableSort(words);
  EXPECT_THAT(words, ElementsAre("a0", "a1", "a2", "b0", "b1", "b2", "c1"));
}

TEST(StableSort, SurvivesRulesThatContradictThemselves) {
  std::mt19937 random(1);
  std::vector<int> numbers(1000);
  for (int& number : numbers) number = static_cast<int>(random());
  const std::vector<int> before = numbers;
  // No order satisfies these rules, so only the contents are checked: the sort must come to an end
  // and neither lose nor double a number.
  StableSort(numbers, [](int, int) { return -1; });
  StableSort(numbers, [](int, int) { return true; });
  StableSort(numbers, [&](int, int) { return random() % 2 == 0; });
  StableSort(numbers, [](int a, int b) { return a - b; });  // wraps
  EXPECT_THAT(numbers, UnorderedElementsAreArray(before));
}

TEST(StableSort, AnErrorLeavesTheListAsItWas) {
  std::vector<std::unique_ptr<int>> list;
  for (int i = 9; i >= 0; --i) list.push_back(std::make_unique<int>(i));
  auto fragile = [](const auto& a, const auto& b) {
    if (*a == 0) throw std::runtime_error("missing");
    return *a - *b;
  };
  // The elements can only be moved, so a sort that broke off halfway could leave empty pointers
  // behind. The loop below reads through them all and expects the old order.
  EXPECT_THROW(StableSort(list, fragile), std::runtime_error);
  for (int i = 0; i < 10; ++i) EXPECT_EQ(*list.at(i), 9 - i);
}

}  // namespace
