/*
 * Runs the game with Pace::factor lowered and checks that work, marches and the times the client
 * is told all shrink alike. The factor is a static that the whole program shares: QuickPace sets
 * it before GameTest starts the world and puts it back to 1 afterwards. PaceTest uses a
 * thousandth, PlayersPaceTest a tenth.
 */
#include "world/Pace.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "enums/Tasks.h"
#include "model/entities/EntityState.h"
#include "model/squads/Squad.h"
#include "model/squads/SquadState.h"
#include "protocol/Squads.h"
#include "support/GameTest.h"

namespace {

/// Stands before GameTest, so that the world begins with it.
struct QuickPace {
  explicit QuickPace(double factor) { Pace::factor = factor; }
  // Bases are destroyed in reverse order, so the factor returns to 1 only after GameTest has been
  // torn down.
  ~QuickPace() { Pace::factor = 1; }
};

class PaceTest : private QuickPace, public GameTest {
 protected:
  explicit PaceTest(double factor = 0.001) : QuickPace(factor) {}
};

TEST_F(PaceTest, WhatIsBuiltIsDoneInNoTime) {
  EntityState& state = *EntityState::Instance;
  const Ref<Entity> sawmill = state.EntitiesByType[Entities::Sawmill];
  // The entity is looked up by its id again while waiting, and the old level is kept, so the check
  // doesn't depend on this object being the one that changes.
  const std::string id = sawmill->ID;
  const int level = sawmill->Level;
  EXPECT_GT(level, 0);
  state.RequestEntityUpgrade(sawmill, false);
  EXPECT_TRUE(TestServer::WaitUntil([&] { return state.EntitiesById[id]->Level == level + 1; }));
}

TEST_F(PaceTest, SoIsWhatIsUnderWayFromTheBeginning) {
  // Nothing is requested here: r3 has to reach level 2 by work that the world began with.
  EXPECT_TRUE(Until([] { return EntityState::Instance->EntitiesById["r3"]->Level == 2; }));
}

TEST_F(PaceTest, TheClientHearsOfTheShorterTimes) {
  EXPECT_EQ(Pace::Of(900'000), 900);
  // 20 × 0.001 is 0.02, which would round to nothing, but a positive time stays at least 1.
  EXPECT_EQ(Pace::Of(20), 1) << "what takes time still does";
  EXPECT_EQ(Pace::Of(0), 0);
  EXPECT_EQ(Pace::Of(-900'000), -900) << "which is over";
  const Ref<EntityDefinition> castle = GameDefinitions::Entities[Entities::Castle];
  // 900 seconds × 0.001 is 0.9, told as 1.
  EXPECT_EQ(castle->Upgrades[4]->duration, 1);  // of a quarter of an hour
}

/// As `./run` plays.
class PlayersPaceTest : public PaceTest {
 protected:
  PlayersPaceTest() : PaceTest(0.1) {}
};

TEST_F(PlayersPaceTest, MarchesLastAsLongAsTheClientTellsBefore) {
  const Server::Coord besideTheCity{.x = 41, .y = 25};
  for (const char* id : {"s1", "s2"}) {
    const Ref<Squad> squad = SquadState::Instance->Squads[id];
    squad->CalculateTimesToDestination({41, 25}, {});
    ASSERT_TRUE(Until([&] { return squad->TimeToDestinationValid; }));
    // Taken before the squad is sent, so it is the client's forecast and not the march itself.
    const double told = squad->TotalTimeToDestination.TotalSeconds();
    EXPECT_GT(told, 0);
    GameServer4X::Send(Server::AttackMoveSquad{.squadId = id, .destination = besideTheCity});
    OptionalRecord<Server::Task> march;
    ASSERT_TRUE(Until([&] {
      march = SquadState::Instance->Squads[id]->CurrentTask;
      return march && march->type == Tasks::Attack;
    }));
    // The task's times are in milliseconds, the forecast in seconds; one second of difference is
    // allowed.
    EXPECT_NEAR(double(march->endTime - march->startTime) / 1000, told, 1) << id;
  }
}

}  // namespace
