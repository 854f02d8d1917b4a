// The order of cards in lists.
#include "model/cards/ArmyTest.h"
#include "model/cards/MonsterSortParams.h"

namespace {

using testing::ElementsAre;
using enum MonsterSortTypes;

class MonsterSortingTest : public ArmyTest {
 protected:
  std::vector<std::string> Sorted(MonsterSortTypes first, bool descends,
                                  MonsterSortTypes second = None) {
    // The member itself is sorted, so a call starts from the order the previous one left, and
    // cards.front() or cards.back() afterwards means that order.
    Monster::Sort(cards, MonsterSortParams{first, descends, second, false, None, false});
    std::vector<std::string> ids;
    for (const Ref<::Card>& card : cards) ids.push_back(card->InventoryId);
    return ids;
  }
  std::vector<Ref<::Card>> cards;
};

TEST_F(MonsterSortingTest, TheFirstKeyThatTellsThemApartDecides) {
  server.Push(Server::UpdateGameDefinitions{
      .rarities = {{.rarity = Rarities::Common, .rarityIndex = 1},
                   {.rarity = Rarities::Uncommon, .rarityIndex = 2},
                   {.rarity = Rarities::Rare, .rarityIndex = 3}},
      .monsterTypes = {{.monsterType = kWild, .raceIndex = 1},
                       {.monsterType = kBog, .raceIndex = 2}},
      .monsterVariantTypes = {{.uniqueId = MonsterVariantTypes::Standard, .sortOrder = 2},
                              {.uniqueId = MonsterVariantTypes::VariantA, .sortOrder = 1}}});
  Server::Card crow = Card("crow", kCrow, 5);
  crow.favourite = true;
  cards = {Own(Card("wolf", kWolf, 5)), Own(crow), Own(Card("toad", kToad, 7)),
           Own(Card("pale", kPaleWolf, 3))};
  // The second key decides where the first is equal. By Level the toad with 7 leads, wolf and crow
  // are equal at 5 and are told apart by Cost, and the pale one with 3 ends the list. Under a
  // descending Favourite the second key Level still ascends: 3, 5, 7 after the crow.
  struct Case {
    MonsterSortTypes first;
    bool descends;
    MonsterSortTypes second;
    std::vector<std::string> expected;
  };
  // The families: toad, wolf with the pale one before it, crow.
  for (const Case& c : {Case{None, false, None, {"toad", "pale", "wolf", "crow"}},
                        Case{Rarity, true, None, {"pale", "wolf", "crow", "toad"}},
                        Case{Race, false, Cost, {"toad", "wolf", "crow", "pale"}},
                        Case{Level, true, Cost, {"toad", "wolf", "crow", "pale"}},
                        Case{Favourite, true, Level, {"crow", "pale", "wolf", "toad"}}}) {
    EXPECT_EQ(Sorted(c.first, c.descends, c.second), c.expected) << int(c.first);
  }
  // The last case of the table has left the toad at the end. A new card comes first in either
  // direction, though by level or rarity it would be last here.
  cards.back()->IsNew = true;  // the toad
  EXPECT_EQ(Sorted(Level, false).front(), "toad");
  EXPECT_EQ(Sorted(Rarity, true).front(), "toad");
  cards.push_back(New<Commander>(kReeve));
  // The id is noted now because sorting moves the card. Unlike a new card, the commander changes
  // ends with the direction, and ascending he stands even before the new toad.
  const std::string commander = cards.back()->InventoryId;
  EXPECT_EQ(Sorted(Level, false).front(), commander);
  EXPECT_EQ(Sorted(Level, true).back(), commander);
}

TEST_F(MonsterSortingTest, ByTheirPlacesInSquads) {
  // Six cards of one kind and level leave nothing but their places to tell them apart.
  for (const char* id : {"a", "b", "c", "d", "e", "f"}) cards.push_back(Own(Card(id, kToad)));
  using enum SquadGridTypes;
  Own(Server::Squad{.squadId = "s1",
                    .cards = {{FrontTop, "a"}, {BackTop, "b"}, {BackBottom, "c"}},
                    .squadIndex = 0});
  // At another base, with the same index.
  Own(Server::Squad{.squadId = "s2", .cards = {{FrontTop, "d"}}, .squadIndex = 0});
  Own(Server::Squad{.squadId = "s3", .cards = {{FrontTop, "e"}}, .squadIndex = 1});
  // Ascending, the higher squad index comes first, and within s1 the order runs from BackBottom to
  // FrontTop. The equal index of s1 and s2 doesn't mix their cards: d follows the whole of s1. The
  // card without a squad is last, and descending is the exact reverse.
  EXPECT_THAT(Sorted(SquadGrid, false), ElementsAre("e", "c", "b", "a", "d", "f"));
  EXPECT_THAT(Sorted(SquadGrid, true), ElementsAre("f", "d", "a", "b", "c", "e"));
}

}  // namespace
