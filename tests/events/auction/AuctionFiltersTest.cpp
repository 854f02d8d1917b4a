/*
 * Checks how the auction filters narrow and sort the player's own cards, and what search request
 * they send to the server. The filters keep their state between calls, so each expectation builds
 * on the settings made before it, until a reset or another search replaces them. The first test
 * reads the resulting cards, the second reads the request and counts the change events.
 */
#include "events/auction/AuctionFilters.h"

#include "engine/language/CRCUtils.h"
#include "enums/BattleSkills.h"
#include "enums/MonsterTypes.h"
#include "enums/Monsters.h"
#include "enums/Rarities.h"
#include "model/StateTest.h"
#include "protocol/Auction.h"

namespace {

using testing::ElementsAre;

// Of the local world, m1 and m11 to m14 are in no squad.
class AuctionFiltersTest : public StateTest {
 protected:
  template <class E>
  static E Named(const char* name) {
    return E(CRCUtils::GenerateInt(name));
  }
  // Joins the ids in list order, each followed by a space, so one comparison checks both which
  // cards are left and their order. Expected strings therefore end in a space.
  std::string ToSell() const {
    std::string ids;
    for (const Ref<Monster>& card : filters.CardsToSell()) ids += card->InventoryId + " ";
    return ids;
  }
  AuctionFilters& filters = SceneObject::New("filters").Add<AuctionFilters>();
};

TEST_F(AuctionFiltersTest, NarrowAndOrderTheCardsThatThePlayerCouldSell) {
  EXPECT_EQ(ToSell(), "m1 m11 m13 m12 m14 ") << "by their level, though auctions go by time";
  filters.SortType = AuctionSortTypes::ATK;
  EXPECT_EQ(ToSell(), "m1 m13 m11 m14 m12 ");
  filters.Race = Named<MonsterTypes>("Heath");
  // The order by ATK still holds here: m13 comes before m12, as in the unfiltered list above.
  EXPECT_EQ(ToSell(), "m13 m12 ");
  filters.Rarity = Named<Rarities>("Common");
  EXPECT_EQ(ToSell(), "m12 ");
  filters.ResetFilters();
  EXPECT_EQ(ToSell(), "m1 m11 m13 m12 m14 ");

  const std::map<std::string, std::string> found = {
      {"STAG", "m13 "},
      {"mire", "m11 m14 "},               // a monster, and one with that skill
      {"pounce", "m1 m11 m13 m12 m14 "},  // no monster's name narrows nothing
      {"dusk", ""}};
  for (const auto& [text, cards] : found) {
    filters.Search(text);
    EXPECT_EQ(ToSell(), cards) << text;
  }
}

TEST_F(AuctionFiltersTest, TellTheServerWhatHasTheTextInItsName) {
  int changes = 0;
  filters.Changed += {kNoOwner, [&] { ++changes; }};
  filters.Search("Mire");
  const Server::RequestAuctionSearch request = filters.Request();
  EXPECT_THAT(request.monsterTypeFilters, ElementsAre(Named<Monsters>("MireToad")));
  EXPECT_THAT(request.skillTypeFilters, ElementsAre(Named<BattleSkills>("MireSong")));
  EXPECT_TRUE(request.specific);
  filters.Search("");
  EXPECT_EQ(filters.Request(),
            Server::RequestAuctionSearch{.sortCategory = AuctionSortTypes::TimeAscending});
  // One event for each of the two searches; reading the request raises none.
  EXPECT_EQ(changes, 2);
}

}  // namespace
