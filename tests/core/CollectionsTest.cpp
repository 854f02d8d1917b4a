/*
 * Pins down how the project's containers treat missing keys, growth and size limits, and whether
 * shuffling is even. The dictionary tests separate reading from storing: one kind only answers
 * with a default, while the other creates the value it hands out.
 */
#include <gmock/gmock.h>

#include <memory>
#include <numeric>

#include "core/CollectionUtils.h"
#include "core/DictionaryExtensions.h"
#include "core/DictionaryWithNew.h"
#include "core/LimitedSizeList.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAreArray;

TEST(DictionaryWithDefault, ReadingAMissingKeyStoresNothing) {
  DictionaryWithDefault<std::string, int> counts{{"a", 1}};
  DictionaryWithDefault<int, std::shared_ptr<int>> records;
  EXPECT_EQ(counts["b"], 0);
  EXPECT_EQ(records[5], nullptr);
  EXPECT_FALSE(counts.ContainsKey("b"));

  // The read gives 0, so 3 is stored. Only Set creates the key.
  counts.Set("b", counts["b"] + 3);
  counts.Set("a", 0);
  EXPECT_THAT(GetValues(counts), ElementsAre(0, 3));
  // Without a match FindValue gives the default value, as the next line shows.
  EXPECT_EQ(counts.FindValue([](int count) { return count > 0; }), 3);
  EXPECT_EQ(counts.FindValue([](int count) { return count > 5; }), 0);
  EXPECT_THROW(counts.Add("a", 5), std::invalid_argument);
}

TEST(DictionaryWithNew, ReaderAndWriterMeetAtTheSameValue) {
  struct Cell {
    Cell() = default;
    Cell(const Cell&) = delete;
    int value = 0;
  };
  DictionaryWithNew<int, Cell> cells;
  Cell& reader = cells[5];
  // A hundred further entries make the dictionary grow. The reference taken before must still
  // point to the value of key 5, and Cell can't be copied to a new place.
  for (int i = 100; i < 200; ++i) cells[i];
  cells[5].value = 7;
  EXPECT_EQ(reader.value, 7);
}

TEST(DictionaryExtensions, AskForValuesWithAFallback) {
  Dictionary<int, float> plain{{1, 2.5f}};
  DictionaryWithDefault<int, float> withDefault;
  EXPECT_EQ(TryGetWithDefault(plain, 1, 1.0f), 2.5f);
  EXPECT_EQ(TryGetWithDefault(plain, 2, 1.0f), 1.0f);
  // The dictionary's own default, 0, wins over the fallback that was passed.
  EXPECT_EQ(TryGetWithDefault(withDefault, 2, 1.0f), 0.0f);
  EXPECT_EQ(plain.size(), 1u);
}

TEST(DictionaryExtensions, LogsReadInOneLine) {
  EXPECT_EQ(ToDebugString(Dictionary<std::string, int>()), "{}");
  // Entries appear in the order in which they were added, not sorted by key.
  EXPECT_EQ(ToDebugString(Dictionary<std::string, int>{{"b", 2}, {"a", 1}}), "{ b=2  a=1 }");
}

TEST(CollectionUtils, ShufflesEveryItemAnywhere) {
  Random::Seed(3);
  std::vector<int> ordered(4);
  std::iota(ordered.begin(), ordered.end(), 0);
  int counts[4][4] = {};
  for (int run = 0; run < 4000; ++run) {
    std::vector<int> list = ordered;
    CollectionUtils::Shuffle(list);
    ASSERT_THAT(list, UnorderedElementsAreArray(ordered));
    // counts[i][v] tells how often value v ended up at position i.
    for (int i = 0; i < 4; ++i) ++counts[i][list[i]];
  }
  for (auto& row : counts) {
    // 4000 runs over 4 positions make 1000 each. The standard deviation is about 27, so 150 leaves
    // ample room, while a biased shuffle would stand out.
    for (int count : row) EXPECT_NEAR(count, 1000, 150);
  }
}

TEST(LimitedSizeList, ForgetsTheOldest) {
  LimitedSizeList<int> list(3);
  for (int i = 1; i <= 4; ++i) list.Add(i);
  EXPECT_THAT(list, ElementsAre(2, 3, 4));
  // A negative limit still leaves the newest item, whereas a list built with size 0 keeps nothing.
  list.EnforceNewMaxSize(-5);
  EXPECT_THAT(list, ElementsAre(4));

  LimitedSizeList<int> none(0);
  none.Add(1);
  EXPECT_THAT(none, IsEmpty());
}

}  // namespace
