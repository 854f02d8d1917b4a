/*
 * Checks the order in which a dictionary lists its entries, that values keep their addresses, and
 * that it bears being changed from within. Removed entries leave places that later ones fill, and
 * the expected orders follow from this. The last tests change the dictionary during a walk and
 * from the constructor and destructor of its own values.
 */
#include "engine/language/Dictionary.h"

#include <gmock/gmock.h>

#include <memory>
#include <vector>

namespace {

using testing::ElementsAre;

template <class Key, class Value>
std::vector<Key> Keys(const Dictionary<Key, Value>& dictionary) {
  std::vector<Key> keys;
  for (auto& [key, value] : dictionary) keys.push_back(key);
  return keys;
}

TEST(Dictionary, ListsByInsertionAndReusesThePlaceFreedLast) {
  Dictionary<int, int> d{{1, 0}, {2, 0}, {3, 0}, {4, 0}};
  d.Remove(2);
  d.Remove(4);
  // 4 was removed last, so 5 takes its place at the end. Next 6 gets the place of 2, and 7 has to
  // go behind.
  d[5];
  EXPECT_THAT(Keys(d), ElementsAre(1, 3, 5));
  d[6];
  d[7];
  d[3] = 9;
  EXPECT_THAT(Keys(d), ElementsAre(1, 6, 3, 5, 7));
  // Clearing also forgets the free places: the order starts anew.
  d.Clear();
  d[7];
  d[1];
  EXPECT_THAT(Keys(d), ElementsAre(7, 1));
}

TEST(Dictionary, FindsEveryEntryWhereItWasFirstPut) {
  Dictionary<std::string, std::unique_ptr<int>> d;
  std::vector<std::unique_ptr<int>*> places;
  for (int i = 0; i < 1000; ++i) {
    // These addresses must hold while the dictionary grows, loses every third entry and is moved.
    places.push_back(&d.Add("key " + std::to_string(i), std::make_unique<int>(i)));
  }
  for (int i = 0; i < 1000; i += 3) EXPECT_TRUE(d.Remove("key " + std::to_string(i)));
  Dictionary<std::string, std::unique_ptr<int>> moved = std::move(d);
  for (int i = 0; i < 1000; ++i) {
    auto* found = moved.Find("key " + std::to_string(i));
    ASSERT_EQ(found, i % 3 ? places[i] : nullptr) << i;
  }
  EXPECT_EQ(moved.size(), 666u);
  EXPECT_TRUE(d.empty());
}

TEST(Dictionary, ErrorsNameTheKeyAndChangeNothing) {
  Dictionary<std::string, int> texts{{"a", 1}};
  Dictionary<int, int> numbers;
  auto message = [](auto act) -> std::string {
    try {
      act();
    } catch (const std::exception& e) {
      return e.what();
    }
    return "";
  };
  EXPECT_EQ(message([&] { texts.At("b"); }), "The dictionary has no entry \"b\"");
  EXPECT_EQ(message([&] { numbers.At(-5); }), "The dictionary has no entry -5");
  EXPECT_EQ(message([&] { texts.Add("a", 2); }), "The dictionary already has an entry \"a\"");
  EXPECT_NE(message([&] { *numbers.begin(); }), "");
  EXPECT_EQ(texts.At("a"), 1);
  EXPECT_EQ(texts.size(), 1u);
}

TEST(Dictionary, MayBeChangedWhileItIsWalked) {
  Dictionary<int, std::string> d{{1, "a"}, {2, "b"}, {3, "c"}, {4, "d"}};
  std::string seen;
  // The entry is copied, so value outlives the removal of its key. At key 2, 200 takes the place
  // of 3, freed last, and is met as "n". Entries put behind 4 are not visited.
  for (auto [key, value] : d) {
    d.Remove(key);
    if (key == 2) d.Remove(3);
    for (int i = 0; i < 20; ++i) d[100 * key + i] = "n";  // one takes the place of 3
    seen += value;
  }
  EXPECT_EQ(seen, "abnd");

  for ([[maybe_unused]] auto& entry : d) d.Clear();
  EXPECT_TRUE(d.empty());
  d = {{1, "a"}, {2, "b"}};
  for ([[maybe_unused]] auto& entry : d) d = {};
  EXPECT_TRUE(d.empty());
}

/// Uses its dictionary when it is made and when it ends.
struct Meddler {
  static inline Dictionary<int, Meddler>* home = nullptr;
  Meddler() {
    // The new entry is not counted yet: sizes 0 to 3 pass, and the fifth value throws and must
    // leave no trace.
    if (home->size() == 4) throw std::runtime_error("full");
  }
  ~Meddler() {
    home->Remove(2);
    home->Find(1);
  }
};

TEST(Dictionary, ValuesMayUseItWhileTheyComeAndGo) {
  Dictionary<int, Meddler> d;
  // Must come before the first value, whose constructor already reads it.
  Meddler::home = &d;
  for (int i = 0; i < 4; ++i) d[i];
  EXPECT_THROW(d[4], std::runtime_error);
  EXPECT_THAT(Keys(d), ElementsAre(0, 1, 2, 3));
  // The value that goes removes 2 as well, whose own destructor asks for 2 once more and finds
  // nothing.
  d.Remove(0);
  EXPECT_THAT(Keys(d), ElementsAre(1, 3));
  d.Clear();
  EXPECT_TRUE(d.empty());
}

}  // namespace
