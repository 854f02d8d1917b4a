// What moves over the map: squads, attacks and arks.
#include <gmock/gmock.h>

#include "core/TimeUtils.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/Privacy.h"
#include "model/StateTest.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/SquadMovementState.h"
#include "model/notifications/NotificationState.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "protocol/Player.h"
#include "protocol/Squads.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Gives the tests a clock that they set themselves, squads marching on the player, and a record of
// the events. Player 1 is the one who plays and player 2 the one who attacks. Positions are read
// from the clock at the moment of asking, whereas arrivals are cleared away while frames run, so a
// test that expects something to vanish needs both SetClock and Frames.
class MovementsTest : public StateTest {
 protected:
  MovementsTest() {
    // Comes first so that the times in the messages are counted from second 0.
    SetClock(0);
    SquadMovementState::OnIncomingAttacksUpdated +=
        {kNoOwner, [this](const std::vector<std::string>& ids) { removed.push_back(ids); }};
    SquadMovementState::OnSquadMovementsUpdated += {kNoOwner, [this] { ++updates; }};
  }

  // Takes seconds from a fixed start, not a step from the present time. A negative value sets the
  // clock back to before the start.
  static void SetClock(double seconds) {
    DateTime::SetUtcNow(DateTime::Of(2030, 1, 1, 0, 0, 0, DateTime::Kind::Utc) +
                        TimeSpan::FromSeconds(seconds));
  }
  // Marches from (0, 0) to (10, 20), beginning now. The defender is the player unless a test names
  // another, and then the march is no attack on him.
  static Server::SquadMovement March(const std::string& id, int seconds,
                                     const std::string& defender = "1") {
    return {.id = id,
            .playerId = "2",
            .defenderId = defender,
            .task = Server::Task{.startLocation = Server::FloatCoord{0, 0},
                                 .endLocation = Server::Coord{10, 20},
                                 .startTime = In(0),
                                 .endTime = In(seconds)}};
  }
  void Push(std::vector<Server::SquadMovement> movements) {
    server.Push(Server::SquadMovements{.movements = std::move(movements)});
  }
  // Gives an empty text when no attack is on its way.
  static std::string Next() {
    const Ref<IncomingAttack>& next = SquadMovementState::Instance->NextIncomingAttack;
    return next ? next->ID : "";
  }
  static int Badge() {
    return NotificationState::UnseenNotifications[NotificationBadges::IncomingAttacks];
  }

  SquadMovementState& squads = *SquadMovementState::Instance;
  std::vector<std::vector<std::string>> removed;
  int updates = 0;
};

TEST_F(MovementsTest, TheFirstAttackToArriveIsTheNext) {
  // c arrives first but is aimed at player 3, so it is held as a movement without being an attack
  // on the player. b and d arrive at the same time, and b is taken. The badge counts a, b and d.
  Push({March("a", 60), March("b", 30), March("c", 10, "3"), March("d", 30)});
  EXPECT_EQ(squads.SquadMovements.size(), 4u);
  EXPECT_EQ(Next(), "b");
  EXPECT_EQ(Badge(), 3);
  // Known movements are updated by id, and the next attack is chosen anew: b now needs 90 seconds,
  // so d with 30 comes first.
  Push({March("b", 90)});  // it takes longer than was thought
  EXPECT_EQ(Next(), "d");
  // A movement without a task has ended. The unknown id is passed over and does not appear among
  // the removed ones.
  Push({{.id = "d"}, {.id = "unknown"}});  // over
  EXPECT_EQ(Next(), "a");
  EXPECT_THAT(removed.back(), ElementsAre("d"));
  // The march goes on, but as an attack on the player it is reported as removed. Only b is left
  // for the badge.
  Push({March("a", 60, "3")});  // it turns to somebody else
  EXPECT_THAT(removed.back(), ElementsAre("a"));
  EXPECT_EQ(Badge(), 1);

  const int before = updates;
  // Ending a movement that was never held, or sending an empty list, changes nothing, so no event
  // may be raised.
  Push({{.id = "own", .playerId = "1"}});
  Push({});
  EXPECT_EQ(updates, before);
}

TEST_F(MovementsTest, AlliesComeInPeace) {
  // The player's own alliance has to be known before the marches come in, since the attacker's
  // alliance is compared with it.
  server.Push(Server::UpdatePlayerData{.players = {{.playerId = "1", .allianceId = "A"}}});
  Server::SquadMovement ally = March("a", 60), enemy = March("b", 60);
  ally.allianceId = "A";
  enemy.allianceId = "B";
  Push({ally, enemy});
  EXPECT_EQ(squads.IncomingAttacks.size(), 1u);
  EXPECT_EQ(Next(), "b");
}

TEST_F(MovementsTest, WhatHasArrivedIsForgottenAlsoAfterAPauseAndAClockSetBack) {
  Push({March("a", 10), March("b", 3600)});
  EXPECT_EQ(squads.SquadMovements.At("a")->LiveLocation(), (Vector2{0, 0}));
  // No frame runs between setting the clock and asking. After 5 of 10 seconds the squad is
  // halfway, at (5, 10).
  SetClock(5);
  EXPECT_EQ(squads.SquadMovements.At("a")->LiveLocation(), (Vector2{5, 10}));
  SetClock(10);
  // A frame that takes no time does not clear anything, although a has just arrived. Two frames of
  // half a second do.
  Frames(1, 0);
  EXPECT_EQ(squads.SquadMovements.size(), 2u);
  Frames(2, 0.5);
  EXPECT_EQ(squads.SquadMovements.size(), 1u);
  EXPECT_EQ(Next(), "b");
  // Two hours before the start b is drawn at its starting point, not somewhere behind it, and it
  // is not taken for arrived.
  SetClock(-7200);
  Frames(2, 0.5);
  EXPECT_EQ(squads.SquadMovements.At("b")->LiveLocation(), (Vector2{0, 0}));
  SetClock(3601);
  Frames(2, 0.5);
  EXPECT_THAT(squads.SquadMovements, IsEmpty());
  EXPECT_EQ(Next(), "");
  EXPECT_EQ(Badge(), 0);
}

TEST_F(MovementsTest, AsksForAllSquadsOnceAndAgainWhenTheyAreOutOfDate) {
  // Entering the game and the explicit call both ask for the squads, but one request goes out. The
  // check after the answer makes sure that no second one is waiting.
  SessionEvents::_onGameEntered();
  squads.RequestSquads();
  server.Next<Server::RequestSquadMovements>();
  ASSERT_TRUE(TestServer::WaitUntil([&] { return squads.SquadMovements.size() == 2; }));
  EXPECT_EQ(Next(), "m1");
  EXPECT_FALSE(world.game.Take<Server::RequestSquadMovements>());
  // The server says that what is held is out of date. The attacks are reported as removed and the
  // whole list is asked for again.
  server.Push(Server::DirtySquadMovements());
  server.Next<Server::RequestSquadMovements>();
  EXPECT_THAT(removed, testing::Contains(ElementsAre("m1")));  // the answer may be there already
  EXPECT_TRUE(TestServer::WaitUntil([&] { return squads.SquadMovements.size() == 2; }));
}

TEST_F(MovementsTest, AsksAgainWhenTheLineBreaksBeforeTheAnswer) {
  // Holding back the answer makes sure that the request is still open when the line breaks.
  world.game.Hold<Server::RequestSquadMovements>();
  squads.RequestSquads();
  LoseLine();
  server.Next<Server::RequestSquadMovements>();
}

TEST_F(MovementsTest, NothingIsKnownOfAttacksBeforeThePlayerIs) {
  // After the shutdown there is no player to compare the defender with, and the march is dropped
  // altogether, not kept as somebody else's.
  SessionEvents::_onShutdown();
  Push({March("a", 60)});
  EXPECT_THAT(squads.SquadMovements, IsEmpty());
}

// Adds arks to the clock and events from above. They come as part of the answers about map
// regions, so each answer's region decides which of them it speaks for.
class ArkMapStateTest : public MovementsTest {
 protected:
  ArkMapState& arks = *ArkMapState::Instance;

  // Moves along row 4 from x 4 to toX, so a position can be checked by its x alone.
  Server::ArkMapMovement Ark(const std::string& id, int seconds, float toX) {
    return {.startLocation = Server::FloatCoord{4, 4},
            .endLocation = Server::FloatCoord{toX, 4},
            .startTime = In(0),
            .endTime = In(seconds),
            .arkId = id,
            .state = ArkStates::Deploying};
  }
  // Covers 48 by 48 tiles from xMin on, the size of one answer. A broadcast tells of arks without
  // claiming to list them all.
  void Tell(std::vector<Server::ArkMapMovement> moving, bool isBroadcast = false, int xMin = 0) {
    server.Push(Server::RegionResponse{
        .mapRegion = Server::MapDataRegion{.xMin = xMin, .xMax = xMin + 47, .yMax = 47},
        .arks = std::move(moving),
        .isBroadcast = isBroadcast});
  }
};

TEST_F(ArkMapStateTest, AnAnswerListsAllArksOfItsChunk) {
  Tell({Ark("a", 100, 8), Ark("b", 100, 8)});
  // The broadcast adds c and leaves a and b alone. The empty answer for x 16 to 63 removes
  // nothing, as the arks move between 4 and 8. The answer for the first region lists b alone, so a
  // and c go.
  Tell({Ark("c", 100, 8)}, true);
  EXPECT_EQ(arks.Movements.size(), 3u);
  Tell({}, false, 16);
  EXPECT_EQ(arks.Movements.size(), 3u);
  Tell({Ark("b", 100, 8)});
  EXPECT_EQ(arks.Movements.size(), 1u);

  // One that stands on a tile is drawn with that.
  server.Push(
      Server::RegionResponse{.mapRegion = Server::MapDataRegion{
                                 .xMin = 80,
                                 .xMax = 80,
                                 .fullTiles = {{.position = Server::Coord{80, 0},
                                                .bases = {{.baseId = "b",
                                                           .baseType = Entities::Ark,
                                                           .privacyType = Privacy::Tharnum}}}}}});
  EXPECT_THAT(arks.Movements, IsEmpty());
}

TEST_F(ArkMapStateTest, MovesEvenlyAndLeavesTheMapSomeTimeAfterItHasArrived) {
  // They travel 10 tiles in 10 seconds, one a second. a stops at its end, 14, while b with the
  // clamped flag goes on at the same speed and is at 4 + 14.9 = 18.9. c takes no time at all and
  // must be at its end at once, without a division by zero.
  Server::ArkMapMovement beyond = Ark("b", 10, 14);
  beyond.clamped = true;
  Tell({Ark("a", 10, 14), beyond, Ark("c", 0, 14)});
  EXPECT_EQ(arks.Movements.At("c")->CurrentPosition(), (Vector2{14, 4}));
  SetClock(5);
  EXPECT_EQ(arks.Movements.At("a")->CurrentPosition(), (Vector2{9, 4}));
  SetClock(14.9);
  Frames(1, 0);
  EXPECT_EQ(arks.Movements.At("a")->CurrentPosition(), (Vector2{14, 4}));
  EXPECT_NEAR(arks.Movements.At("b")->CurrentPosition().x, 18.9f, 1e-4f);
  SetClock(3600);
  Frames(1, 0);
  EXPECT_THAT(arks.Movements, IsEmpty());
}

TEST_F(ArkMapStateTest, DeploymentsEndWithoutPlaces) {
  int changes = 0;
  ArkMapState::DeploymentStateChanged += {kNoOwner, [&] { ++changes; }};
  const Server::ArkDeploymentInfo deployment{
      .arkId = "b3", .startLocation = Server::FloatCoord{1, 2}, .endLocation = Server::Coord{3, 4}};
  server.Push(Server::UpdateArkDeployment{.deployments = {deployment}});
  EXPECT_TRUE(arks.Deployments.At("b3")->IsPlayerArk);
  // Without places a deployment is over. For an ark that has none this changes nothing, so the
  // event is not raised and the count stays at 1; for b3 it removes the entry and raises the
  // event.
  server.Push(Server::UpdateArkDeployment{.deployments = {{.arkId = "unknown"}}});
  EXPECT_EQ(changes, 1);
  server.Push(Server::UpdateArkDeployment{.deployments = {{.arkId = "b3"}}});
  EXPECT_THAT(arks.Deployments, IsEmpty());
  EXPECT_EQ(changes, 2);
}

}  // namespace
