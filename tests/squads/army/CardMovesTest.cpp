/*
 * Checks which moves of cards between squads are allowed and what the player is asked or told
 * before one is made. The fixture fills the state through server messages: definitions and
 * settings, then bases, cards and the squads that hold them. Placing() and Removing() ask
 * CardMoves for the obstacle to a move, while CardMoves::Place() and Remove() try the move itself
 * and may open a dialog first. Tests then take that dialog's callbacks from Asked() and call them
 * in place of the player.
 */
#include "squads/army/CardMoves.h"

#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "model/bases/BaseState.h"
#include "model/cards/ArmyTest.h"
#include "protocol/Bases.h"
#include "protocol/MonsterDefinitions.h"
#include "squads/army/SquadDrafts.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/TutorialFacts.h"

namespace {

using enum MoveObstacle;
using enum SquadGridTypes;

/// Two squads in the city and one on an ark. Their commander has two places at the front and one
/// at the back. Toads cost 3, wolves 4 and crows 5; a squad may cost 10.
class CardMovesTest : public ArmyTest {
 protected:
  CardMovesTest() {
    server.Push(Server::UpdateGameDefinitions{
        .commanders = {{.uniqueId = kReeve,
                        .squadGrid = {{FrontTop, true}, {FrontMiddle, true}, {BackTop, true}}}}});
    Set({{GlobalSettings::MaxUnitCost, "10"},
         {GlobalSettings::DefaultTroopCount, "10"},
         {GlobalSettings::MaxTroopsPerBase, "100"},
         {GlobalSettings::RestrictUnitAssignmentToNonDockedArks, "true"}});
    server.Push(
        Server::UpdateBaseStates{.bases = {City(), Ark(ArkStates::Landed)}, .refreshAll = true});
    // k1 to k3 lead the squads below; k4 is left over as the one who is free to lead.
    for (const char* id : {"k1", "k2", "k3", "k4"}) {
      server.Push(Server::UpdateInventoryState{.cardsAdded = {Card(id, kReeve)}});
    }
    Own(Card("toad", kToad, 1, 10));
    Own(Card("wolf", kWolf, 1, 50));
    Own(Card("crow", kCrow, 1, 30));
    Own(Card("free", kToad, 1, 10));
    // It costs 3 + 4 = 7, so another toad fits in (10), but the crow doesn't (12).
    Squad("one", "city", {{Commander, "k1"}, {FrontTop, "toad"}, {BackTop, "wolf"}});
    Squad("two", "city", {{Commander, "k2"}, {FrontMiddle, "crow"}});
    Squad("aboard", "ark", {{Commander, "k3"}});
  }

  static Server::Base City() {
    return {
        .baseId = "city", .baseType = Entities::City, .squadIds = {"one", "two"}, .playerId = "1"};
  }
  static Server::Base Ark(ArkStates state) {
    return {.baseId = "ark",
            .baseType = Entities::Ark,
            .squadIds = {"aboard"},
            .state = state,
            .playerId = "1"};
  }

  struct Slot {
    SquadGridTypes slot;
    std::string card;
  };
  // Sends the whole record, so a second call with the same id changes the squad: tests use it to
  // take its commander away or to give it another state.
  void Squad(const std::string& id, const std::string& base, const std::vector<Slot>& cards,
             SquadStates state = SquadStates::Idle) {
    Server::Squad record{.squadId = id, .baseId = base, .state = state, .playerId = "1"};
    for (const Slot& slot : cards) record.cards.push_back({slot.slot, slot.card});
    Own(record);
  }
  static ::Squad& Get(const std::string& id) { return *Squads().Squads[id]; }
  // Looks among the monsters first and then among the commanders, so the id must belong to a card
  // that the player owns. The unnamed Group only tells this overload from the one that finds
  // squads.
  static const ::Card& Get(const std::string& id, Group) {
    if (const Ref<Monster> monster = Cards().GetMonsters(Group::Real)[id]) return *monster;
    return *Cards().GetCommanders(Group::Real)[id];
  }
  static const ::Card& The(const std::string& card) { return Get(card, Group::Real); }

  static MoveObstacle Placing(const std::string& card, const std::string& squad,
                              SquadGridTypes slot) {
    return CardMoves::AgainstPlacing(The(card), Get(squad), slot);
  }
  static MoveObstacle Removing(const std::string& card, const std::string& squad) {
    return CardMoves::AgainstRemoving(The(card), Get(squad));
  }
  // Sends the card again under its id, with 10 troops and the given number in production.
  void Train(const std::string& id, Monsters kind, int troops) {
    Server::Card record = Card(id, kind, 1, 10);
    record.statTroopsInProduction = troops;
    Own(record);
  }
  // Reads the dialog that was opened last. One must be open, and its parameters must be of the
  // type asked for, since neither is checked here.
  template <class Parameters>
  static const Parameters& Asked() {
    return *DialogSystem::GetAllPageDatas().back().parameters.As<Parameters>();
  }
};

TEST_F(CardMovesTest, CommandersLeadAndMonstersStandWhereTheyHaveAPlace) {
  EXPECT_EQ(Placing("k4", "one", FrontTop), Impossible);
  EXPECT_EQ(Placing("free", "one", Commander), Impossible);
  EXPECT_EQ(Placing("toad", "one", FrontTop), Impossible) << "where it is";
  EXPECT_EQ(Placing("k4", "one", Commander), None);
  EXPECT_EQ(Placing("free", "one", FrontMiddle), None);
  // Their commander opens just FrontTop, FrontMiddle and BackTop.
  EXPECT_EQ(Placing("free", "one", BackBottom), WrongPlace);
  Squad("two", "city", {{FrontMiddle, "crow"}});
  EXPECT_EQ(Placing("free", "two", FrontTop), WrongPlace) << "nobody leads it";
  EXPECT_EQ(Placing("crow", "one", FrontTop), WrongPlace) << "the toad can't go there either";
  // The place is empty, so nobody goes back in exchange and squad one would cost 7 + 5 = 12 of 10.
  EXPECT_EQ(Placing("crow", "one", FrontMiddle), OverCost);
}

TEST_F(CardMovesTest, WhoIsAwayStaysAsHeIs) {
  // A squad on its way neither gives cards away nor takes any.
  Squad("two", "city", {{Commander, "k2"}, {FrontMiddle, "crow"}}, SquadStates::Deploying);
  EXPECT_EQ(Placing("crow", "one", FrontMiddle), Impossible);
  EXPECT_EQ(Placing("free", "two", FrontTop), Impossible);
  EXPECT_EQ(Removing("crow", "two"), Impossible);
  Squad("two", "city", {{Commander, "k2"}, {FrontMiddle, "crow"}}, SquadStates::Training);
  EXPECT_EQ(Placing("free", "two", FrontTop), Impossible) << "only idle squads take cards";
  // Taking out is still possible while the squad trains, but the crow's 30 troops call for a
  // warning.
  EXPECT_EQ(Removing("crow", "two"), LosesTroops);
}

TEST_F(CardMovesTest, NobodyBoardsAnArkThatIsAway) {
  // The ark is landed, not docked, which bars the way in both directions: aboard for the toad,
  // ashore for k3.
  EXPECT_EQ(Placing("toad", "aboard", FrontTop), ArkAway);
  EXPECT_EQ(Placing("k3", "one", Commander), ArkAway);
  server.Push(Server::UpdateBaseStates{.bases = {Ark(ArkStates::Docked)}});
  EXPECT_EQ(Placing("k3", "one", Commander), None);
}

TEST_F(CardMovesTest, WhoProducesTroopsKeepsHisSquad) {
  Train("toad", kToad, 5);
  // A move within the squad is fine; what counts is whether the one who produces would leave it.
  EXPECT_EQ(Placing("toad", "one", FrontMiddle), None);
  EXPECT_EQ(Placing("toad", "two", FrontTop), MonsterInProduction);
  // The toad isn't moved itself here, but would have to give up its place.
  EXPECT_EQ(Placing("free", "one", FrontTop), MonsterInProduction);
  // A commander is bound by the production of his monsters: the toad in squad one holds k1, while
  // k2 may go.
  EXPECT_EQ(Placing("k4", "one", Commander), CommanderInProduction);
  EXPECT_EQ(Placing("k1", "two", Commander), CommanderInProduction);
  EXPECT_EQ(Removing("toad", "one"), MonsterInProduction);
  EXPECT_EQ(Removing("k1", "one"), CommanderInProduction);
  EXPECT_EQ(Removing("k2", "two"), None);
}

TEST_F(CardMovesTest, ABaseHoldsSoManyTroops) {
  // 90 stand there, 10 of them the toad's, which would make room.
  Own(Card("free", kToad, 1, 20));
  // 90 - 10 + 20 = 100, just the limit; with 21 troops it would be 101.
  EXPECT_EQ(Placing("free", "one", FrontTop), None);
  Own(Card("free", kToad, 1, 21));
  EXPECT_EQ(Placing("free", "one", FrontTop), NoRoom);
  CardMoves::Place(The("free"), Get("one"), FrontTop);
  // The text counts the troops without the toad's: 90 - 10 = 80.
  EXPECT_THAT(Asked<GeneralInfoDialogParameters>().infoText.ToString(),
              testing::HasSubstr("80 of 100"));
  // The base now holds 100 + 50 + 30 = 180 troops, but a move inside it adds none.
  Own(Card("toad", kToad, 1, 100));
  EXPECT_EQ(Placing("toad", "two", FrontTop), None) << "which is in the same base";
}

TEST_F(CardMovesTest, ThePlayerIsAskedBeforeTroopsAreLost) {
  // The toad has no more than the 10 troops of DefaultTroopCount and goes without a question; the
  // wolf has 50.
  EXPECT_EQ(Removing("toad", "one"), None);
  CardMoves::Remove(The("wolf"), Get("one"));
  EXPECT_TRUE(Get("one").ContainsCard("wolf"));
  const Ref<::Squad> before = Squads().Squads["one"];
  // Sends the squads anew while the question is still open. The callback must therefore change the
  // squad that is in the state now, not hold on to the object from before.
  server.Push(Server::UpdateSquadStates{.squads = {before->ToServerSquad()}, .reset = true});
  Asked<ConfirmationDialogParameters>().okAction();
  EXPECT_FALSE(Get("one").ContainsCard("wolf")) << "also when the squad was sent anew meanwhile";
  EXPECT_FALSE(SquadDrafts::Instance->IsEmpty());
}

TEST_F(CardMovesTest, WarningsComeOneAfterTheOther) {
  Own(Card("free", kCrow));
  Squad("one", "city",
        {{Commander, "k1"}, {FrontTop, "toad"}, {FrontMiddle, "crow"}, {BackTop, "wolf"}});
  // Two warnings apply: the wolf with its 50 troops gives way, and the squad would cost 3 + 5 + 5
  // = 13 of 10. Agreeing to the first only brings up the second, and the card is placed when that
  // is closed.
  CardMoves::Place(The("free"), Get("one"), BackTop);
  Asked<ConfirmationDialogParameters>().okAction();
  EXPECT_TRUE(Get("one").ContainsCard("wolf"));
  Asked<GeneralInfoDialogParameters>().onDialogClosed();
  EXPECT_EQ(Get("one").SquadCards[BackTop], "free");
}

TEST_F(CardMovesTest, ASquadMayCostAllThereIs) {
  Squad("one", "city", {{Commander, "k1"}, {FrontTop, "toad"}, {BackTop, "wolf"}});
  EXPECT_EQ(Placing("free", "one", FrontMiddle), None) << "3 + 4 + 3";
  Set({{GlobalSettings::MaxUnitCost, "9"}});
  // The same sum of 10 is now one above the limit.
  EXPECT_EQ(Placing("free", "one", FrontMiddle), OverCost);
  std::string trigger;  // of a tutorial about it
  TutorialFacts::FTUETriggerEvent += {kNoOwner, [&](const std::string& name) { trigger = name; }};
  CardMoves::Place(The("free"), Get("one"), FrontMiddle);
  Asked<GeneralInfoDialogParameters>().onDialogClosed();
  EXPECT_EQ(trigger, "SQUAD_OVERCOST_HEADER");
  // Changing places inside the squad adds no cost, so the limit of 9 doesn't stand in the way.
  EXPECT_EQ(Placing("toad", "one", FrontMiddle), None) << "it's in the squad already";
}

}  // namespace
