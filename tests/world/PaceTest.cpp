#include "world/Pace.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "model/entities/EntityState.h"
#include "support/GameTest.h"

namespace {

/// Stands before GameTest, so that the world begins with it.
struct QuickPace {
  QuickPace() { Pace::factor = 0.001; }
  ~QuickPace() { Pace::factor = 1; }
};

class PaceTest : private QuickPace, public GameTest {};

TEST_F(PaceTest, WhatIsBuiltIsDoneInNoTime) {
  EntityState& state = *EntityState::Instance;
  const Ref<Entity> sawmill = state.EntitiesByType[Entities::Sawmill];
  const std::string id = sawmill->ID;
  const int level = sawmill->Level;
  EXPECT_GT(level, 0);
  state.RequestEntityUpgrade(sawmill, false);
  EXPECT_TRUE(TestServer::WaitUntil([&] { return state.EntitiesById[id]->Level == level + 1; }));
}

TEST_F(PaceTest, SoIsWhatIsUnderWayFromTheBeginning) {
  EXPECT_TRUE(Until([] { return EntityState::Instance->EntitiesById["r3"]->Level == 2; }));
}

TEST_F(PaceTest, TheClientHearsOfTheShorterTimes) {
  EXPECT_EQ(Pace::Of(900'000), 900);
  EXPECT_EQ(Pace::Of(20), 1) << "what takes time still does";
  EXPECT_EQ(Pace::Of(0), 0);
  EXPECT_EQ(Pace::Of(-900'000), -900) << "which is over";
  const Ref<EntityDefinition> castle = GameDefinitions::Entities[Entities::Castle];
  EXPECT_EQ(castle->Upgrades[4]->duration, 1);  // of a quarter of an hour
}

}  // namespace
