/*
 * Checks which cards a query finds and in what order, on a small army that the constructor makes.
 * The tests change one query step by step and compare the ids that Find gives.
 */
#include "squads/inventory/InventoryQuery.h"

#include "enums/CardTypes.h"
#include "enums/MonsterSortTypes.h"
#include "model/cards/ArmyTest.h"
#include "protocol/Squads.h"

namespace {

class InventoryQueryTest : public ArmyTest {
 protected:
  InventoryQueryTest() {
    Server::Card loved = Card("loved", kWolf, 2);
    loved.favourite = true;
    Own(Card("toad", kToad, 3));
    Own(Card("crow", kCrow, 5));
    // With level 9 it would come first, so its absence shows that cards in squads are left out.
    Own(Card("busy", kCrow, 9));
    Own(loved);
    Own(Server::Squad{
        .squadId = "s1",
        .cards = {{.squadGridType = SquadGridTypes::FrontTop, .inventoryId = "busy"}}});
  }
  static std::string Names(const InventoryQuery& query) {
    std::string ids;
    // The global type has to be written out, since within the fixture Card is the function that
    // makes a record.
    for (const Ref<::Card>& card : query.Find()) ids += card->InventoryId + " ";
    return ids;
  }
};

TEST_F(InventoryQueryTest, EachViewHasItsCards) {
  InventoryQuery query{.Type = CardTypes::Monster};
  EXPECT_EQ(Names(query), "crow toad loved ") << "by level, without those in squads";
  query.View = InventoryViews::Favourites;
  EXPECT_EQ(Names(query), "loved ");
  query.View = InventoryViews::Selection;
  EXPECT_EQ(Names(query), "crow toad ") << "nobody gives up a favourite";
  query.View = InventoryViews::Cards;
  // The lowest level comes first now: loved has 2, toad 3 and crow 5.
  query.MonsterOrder.Sort1stDecending = false;
  EXPECT_EQ(Names(query), "loved toad crow ");
  query.Accepts = {kNoOwner, [](const ::Card& card) { return card.InventoryId != "toad"; }};
  EXPECT_EQ(Names(query), "loved crow ");
}

TEST_F(InventoryQueryTest, CommandersAreHiredAndFree) {
  Own(Card("reeve", kReeve, CommanderStates::Hired));
  InventoryQuery query{.Type = CardTypes::Commander};
  EXPECT_EQ(Names(query), "reeve ");
  query.CommanderFilter = CommanderFilterType::Unlocked;
  EXPECT_EQ(Names(query).find("reeve"), std::string::npos) << "he is for hire no more";
  query.CommanderFilter = CommanderFilterType::Hired;
  // The reeve is still hired, but now leads s1, so the filter for hired ones finds nobody.
  Own(Server::Squad{
      .squadId = "s1",
      .cards = {{.squadGridType = SquadGridTypes::Commander, .inventoryId = "reeve"}}});
  EXPECT_EQ(Names(query), "");
}

}  // namespace
