/*
 * Tests single squads: how long a way takes, where a marching squad stands, how strong it is in a
 * siege, and what is known of squads that aren't the player's. A travel time needs a speed from
 * the server, so CalculateTimesToDestination calls back later when it has to ask and within the
 * call when it needn't; the counter in the fixture tells the two apart. Own applies a record to
 * the squad with its id, so a Ref from the first call sees all that later records change.
 */
#include "model/squads/Squad.h"

#include "enums/Affinity.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/Tasks.h"
#include "model/bases/SquadMovementState.h"
#include "model/cards/ArmyTest.h"

namespace {

using testing::ElementsAre;
using enum SquadGridTypes;

class SquadTest : public ArmyTest {
 protected:
  // A squad at rest: it has no task, so its times come from its location and a speed. The id is
  // the same for all, which makes a second record an update of the first squad.
  static Server::Squad Record(std::vector<Server::SquadSlot> cards = {}) {
    return {.squadId = "s",
            .cards = std::move(cards),
            .location = Server::FloatCoord{10.5f, 20},
            .baseId = "b1",
            .state = SquadStates::Idle,
            .playerId = "1"};
  }
  // Adds to one counter for the whole test, so the expected numbers below are running totals.
  Callback<void()> Count() {
    return {kNoOwner, [this] { ++answers; }};
  }
  int answers = 0;
};

TEST_F(SquadTest, AsksHowLongAWayTakesAndRemembersIt) {
  world.game.On<Server::CalculateSquadMoveSpeed>([](auto& client, const auto& request) {
    client.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = request.squadId, .speed = 10});
  });
  const Ref<Squad> squad = Own(Record());
  // From {10.5, 20} it is 1.5 tiles across and 2 down, which makes 2.5. At a speed of 10 tiles an
  // hour that is a quarter of an hour, or 900 seconds.
  squad->CalculateTimesToDestination({12, 22}, Count());
  // The same place again while the speed is on its way: both calls share one request and get one
  // answer.
  squad->CalculateTimesToDestination({12, 22}, Count());  // while that is asked
  EXPECT_EQ(answers, 0);
  EXPECT_TRUE(Until([&] { return answers == 1; }));
  EXPECT_EQ(squad->TotalTimeToDestination.TotalSeconds(), 900);  // 2.5 tiles
  squad->CalculateTimesToDestination({12, 22}, Count());
  // Counted without running a frame, so this answer came from what the squad remembers.
  EXPECT_EQ(answers, 2);
  server.Next<Server::CalculateSquadMoveSpeed>();
  EXPECT_FALSE(world.game.Take<Server::CalculateSquadMoveSpeed>());

  // A failure is told as well; the next question is asked anew.
  world.game.Refuse<Server::CalculateSquadMoveSpeed>();
  // Another place, so a new request goes out. When it is refused the callback still comes, or a
  // page would wait for ever; the times are merely marked as not valid.
  squad->CalculateTimesToDestination({10.5f, 21}, Count());
  EXPECT_TRUE(Until([&] { return answers == 3; }));
  EXPECT_FALSE(squad->TimeToDestinationValid);
  // An answer for another squad must not be taken for its own, and a speed of 0 gives no time at
  // all, as the way would be divided by it.
  server.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = "other", .speed = 10});
  server.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = "s", .speed = 0});
  EXPECT_FALSE(squad->TimeToDestinationValid);

  // There is no way to go, so nothing has to be asked and the time is zero within the call.
  squad->CalculateTimesToDestination(squad->MapLocation, Count());
  EXPECT_EQ(answers, 4);
  EXPECT_EQ(squad->TotalTimeToDestination, TimeSpan());
}

TEST_F(SquadTest, TheTimeIsThatToThePlaceWhichWasAskedAboutLast) {
  world.game.On<Server::CalculateSquadMoveSpeed>([](auto& client, const auto& request) {
    client.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = request.squadId, .speed = 10});
  });
  const Ref<Squad> squad = Own(Record());
  // 89.5 tiles, which would take 32220 seconds. The answer to this question must not overwrite the
  // time for the nearer place that is asked about next.
  squad->CalculateTimesToDestination({100, 20}, Count());
  squad->CalculateTimesToDestination({12, 22}, Count());  // before the server has answered
  // Unlike two questions about the same place, these are both answered.
  EXPECT_TRUE(Until([&] { return answers == 2; }));
  EXPECT_EQ(squad->TotalTimeToDestination.TotalSeconds(), 900);  // 2.5 tiles
}

TEST_F(SquadTest, AfterAMarchTheSameWayIsAskedForAnew) {
  world.game.On<Server::CalculateSquadMoveSpeed>([](auto& client, const auto& request) {
    client.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = request.squadId, .speed = 10});
  });
  const Ref<Squad> squad = Own(Record());
  squad->CalculateTimesToDestination({12, 22}, Count());
  EXPECT_TRUE(Until([&] { return answers == 1; }));
  Server::Squad marching = Record();
  // A march that ends just now. While the squad has a task its times come from that and not from
  // the place asked about, so nothing is left to go.
  marching.task = Server::Task{.startTime = In(-100), .endTime = In(0), .taskId = "t"};
  Own(marching);
  squad->CalculateTimesToDestination({12, 22}, Count());
  EXPECT_EQ(squad->TimeLeftToDestination, TimeSpan());
  // Back at rest in the old place. The zero left by the march must not pass for the remembered
  // answer to the same question.
  Own(Record());
  squad->CalculateTimesToDestination({12, 22}, Count());
  EXPECT_TRUE(Until([&] { return answers == 3; }));
  EXPECT_EQ(squad->TimeLeftToDestination.TotalSeconds(), 900);
}

TEST_F(SquadTest, WhatChangesTheSpeedOrTheWayIsAskedForAnew) {
  world.game.On<Server::CalculateSquadMoveSpeed>([](auto& client, const auto& request) {
    client.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = request.squadId, .speed = 10});
  });
  Server::Squad record = Record({{Commander, "k"}});
  const Ref<Squad> squad = Own(record);
  // Waits for its own answer by comparing with the count before, so it works for remembered times
  // as well as for requested ones.
  const auto secondsToThere = [&] {
    const int before = answers;
    squad->CalculateTimesToDestination({12, 22}, Count());
    EXPECT_TRUE(Until([&] { return answers > before; }));
    return squad->TotalTimeToDestination.TotalSeconds();
  };
  // Takes the request away while looking for it, so each call tells only of the time since the
  // last one.
  const auto asked = [&] { return bool(world.game.Take<Server::CalculateSquadMoveSpeed>()); };
  EXPECT_EQ(secondsToThere(), 900);
  EXPECT_TRUE(asked());
  // An update that alters nothing must keep the remembered time, or each push from the server
  // would cost a request.
  Own(record);
  EXPECT_EQ(secondsToThere(), 900);
  EXPECT_FALSE(asked()) << "nothing has changed";

  // Straight down to {12, 22} it is 5 tiles now, twice the way and so twice the 900 seconds.
  record.location = Server::FloatCoord{12, 17};
  Own(record);
  EXPECT_EQ(secondsToThere(), 1800);
  EXPECT_TRUE(asked());
  // Other cards can march at another speed. The scripted server says 10 regardless, so only the
  // request is checked here and after the setting below, not the time.
  record.cards.push_back({FrontTop, "w"});
  Own(record);
  secondsToThere();
  EXPECT_TRUE(asked());
  Set({{GlobalSettings::SquadMarchSpeedBonus, "10"}});
  secondsToThere();
  EXPECT_TRUE(asked());
}

TEST_F(SquadTest, TutorialsSayHowLongSquadsTravel) {
  constexpr auto phase = FTUEPhaseTypes(31);
  server.Push(Server::UpdateGameDefinitions{
      .ftueTutorials = {{.type = FTUETypes(3),
                         .phases = {{.type = phase, .squadTravelDurationSeconds = 5.5f}}}}});
  PushMe([&](Server::Player& me) { me.ftuePhaseType = phase; });
  const Ref<Squad> squad = Own(Record());
  squad->CalculateTimesToDestination({12, 22}, Count());
  // The answer comes within the call: the phase gives the duration, so no speed is needed. Its 5.5
  // seconds count as 5 whole ones.
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(squad->TotalTimeToDestination.TotalSeconds(), 5);
}

TEST_F(SquadTest, MovesAlongItsWay) {
  Server::Squad record = Record();
  record.state = SquadStates::Returning;
  record.task = Server::Task{.type = Tasks::Return,
                             .startLocation = Server::FloatCoord{0, 0},
                             .endLocation = Server::Coord{10, 20},
                             .startTime = In(0),
                             .endTime = In(1000),
                             .taskId = "t"};
  const Ref<Squad> squad = Own(record);
  EXPECT_EQ(squad->Destination, (IntVector2{10, 20}));
  // A quick return is free for the last 60 seconds. Before that each begun step of 300 seconds
  // counts: 601 seconds are 3 steps, 500 are 2 and 61 are 1.
  Set({{GlobalSettings::QuickReturnFreeTimeSeconds, "60"},
       {GlobalSettings::QuickReturnTimeStepSeconds, "300"}});
  struct Case {
    double passed, left;
    Vector2 place;
    int price;  // of a quick return
  };
  // The first and last cases lie outside the march. Before its start the squad stands at the
  // start, with more than the whole time left, 4600 seconds and so 16 steps; after its end it
  // stays at the goal with nothing left.
  for (const Case& c : {Case{-3600, 4600, {0, 0}, 16}, Case{399, 601, {3.99f, 7.98f}, 3},
                        Case{500, 500, {5, 10}, 2}, Case{939, 61, {9.39f, 18.78f}, 1},
                        Case{940, 60, {9.4f, 18.8f}, 0}, Case{5000, 0, {10, 20}, 0}}) {
    SCOPED_TRACE(c.passed);
    Skip(c.passed);
    // The place {3, 3} has no effect, since the running task decides: the whole way stays at 1000
    // seconds in every case.
    squad->CalculateTimesToDestination({3, 3}, Count());
    EXPECT_EQ(squad->TotalTimeToDestination.TotalSeconds(), 1000);
    EXPECT_NEAR(squad->TimeLeftToDestination.TotalSeconds(), c.left, 0.001);
    EXPECT_NEAR((squad->LiveLocation() - c.place).Length(), 0, 0.001);
    EXPECT_EQ(squad->CalculateQuickReturnMultiplier(), c.price);
    // Turns the clock back, so that each case counts from the start of the march and not from the
    // case before.
    Skip(-c.passed);
  }
  squad->ForceReachedDestination();
  EXPECT_EQ(squad->State, SquadStates::Idle);
  EXPECT_EQ(squad->Destination, (IntVector2{10, 20}));  // the tile of {10.5, 20}
}

TEST_F(SquadTest, MonstersOfOneRaceSupportEachOtherInASiege) {
  // These values leave the troops to count plainly, so that just the two race factors alter the
  // result: 0.05 for another monster of the same race, 0.2 for the commander's affinity.
  Set({{GlobalSettings::MonsterSiegeLevelModifier, "1"},
       {GlobalSettings::MonsterSiegeLevelMultiplier, "0"},
       {GlobalSettings::MonsterSiegeDivider, "1"},
       {GlobalSettings::MonsterSiegeExponent, "1"},
       {GlobalSettings::LowStaminaThreshold, "0"},
       {GlobalSettings::SiegeBonus, "0"},
       {GlobalSettings::MonsterSiegeRaceBonusMultiplier, "0.05"},
       {GlobalSettings::MonsterSiegeRaceAffinityMultiplier, "0.2"}});
  server.Push(Server::UpdateGameDefinitions{
      .commanders = {{.uniqueId = kReeve,
                      .affinity = {{.race = kWild, .affinity = Affinity::Positive},
                                   {.race = kBog, .affinity = Affinity::Negative}}}}});
  Own(Card("w", kWolf, 1, 10));
  Own(Card("c", kCrow, 1, 5));
  Own(Card("t", kToad, 1, 10));
  const Ref<Squad> squad =
      Own(Record({{Commander, "k"}, {FrontTop, "w"}, {FrontMiddle, "t"}, {BackTop, "c"}}));
  auto capabilities = [&] {
    auto each = squad->CardSiegeCapability();
    return std::vector{each["w"], each["c"], each["t"], squad->GetSiegeCapability()};
  };
  // Wolf and crow are of one race and gain 5 percent: 100 becomes 105, and 50 becomes 52.5. The
  // toad is alone and stays at 100. The commander's slot is filled, but its card isn't known yet
  // and adds nothing.
  EXPECT_THAT(capabilities(), ElementsAre(105, 52, 100, 257));  // 2.5 is nearest to 2
  Own(Card("k", kReeve));
  // The two factors are added, not multiplied: the wolf gets 1 + 0.05 + 0.2, which makes 125, and
  // the crow 62.5, rounded to 62. The toad loses a fifth for the negative affinity.
  EXPECT_THAT(capabilities(), ElementsAre(125, 62, 80, 267));
  EXPECT_EQ(squad->GetCost(), 12);
}

TEST_F(SquadTest, AnEnemyShowsItsCommanderAtMost) {
  server.Push(Server::UpdateGameDefinitions{.commanders = {{.uniqueId = kReeve}}});
  // Half of the march is over, 50 of 100 seconds, which puts the squad at 5 on the way from 0 to
  // 10.
  Server::SquadMovement march{.id = "e",
                              .playerId = "2",
                              .defenderId = "1",
                              .task = Server::Task{.startLocation = Server::FloatCoord{0, 0},
                                                   .endLocation = Server::Coord{10, 20},
                                                   .startTime = In(-50),
                                                   .endTime = In(50)},
                              .revealed = true,
                              .commander = kReeve};
  server.Push(Server::SquadMovements{.movements = {march}});
  const Ref<Squad> squad = Squads().Squads["e"];
  ASSERT_TRUE(squad);
  EXPECT_TRUE(squad->IsEnemySquad && squad->HasCommander() && squad->IsMoving());
  EXPECT_NEAR(squad->LiveLocation().x, 5, 0.001);
  // A movement without a player takes the squad away, so the same message serves to announce a
  // march and to end it.
  march.playerId = "";  // over
  server.Push(Server::SquadMovements{.movements = {march}});
  EXPECT_FALSE(Squads().Squads["e"]);
}

TEST_F(SquadTest, ASquadOfABattleKeepsItsCardsApart) {
  // The one card that the player owns. The squad of the battle has a monster too, but his
  // inventory must still hold just this one afterwards.
  Own(Card("w", kWolf));
  const Squad squad(
      Server::BattleSquad{.cards = {{.squadGridType = Commander, .cardId = int(kReeve)},
                                    {.squadGridType = FrontTop,
                                     .cardId = int(kToad),
                                     .stats = {{Stats::TroopCount, 70}}}},
                          .playerId = "2"});
  EXPECT_TRUE(squad.HasCommander());
  // The count comes from the stats in the battle's record, as no card of the inventory stands
  // behind the slot.
  EXPECT_EQ(squad.GetTroopCountWithProduction().count, 70);
  EXPECT_THAT(Cards().GetMonsters(Group::Real), testing::SizeIs(1));
  // The record says nothing of when the stamina was last counted, so the present time is taken.
  EXPECT_EQ(squad.GetMonsters().front()->LastStaminaUpdate, ServerTime::CurrentTime());
  // The squad outlives the session here, but its monsters must not: they are dropped at the
  // shutdown even for a squad that SquadState doesn't hold.
  SessionEvents::_onShutdown();
  EXPECT_THAT(squad.GetMonsters(), testing::IsEmpty());
}

}  // namespace
