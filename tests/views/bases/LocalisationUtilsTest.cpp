/*
 * Compares the texts for the state of arks and squads with the English that a player reads. The
 * text depends on the state, the place and the task together, and the table runs through such
 * combinations.
 */
#include "views/bases/LocalisationUtils.h"

#include "enums/ArkStates.h"
#include "enums/SquadStates.h"
#include "model/StateTest.h"
#include "protocol/Squads.h"

namespace {

using LocalisationUtilsTest = StateTest;
using namespace LocalisationUtils;

TEST_F(LocalisationUtilsTest, ArksAndSquadsAreWhereTheirTaskMattersToThePlayer) {
  const Server::Task fromHome{.startLocation = Server::FloatCoord{40, 25},
                              .endLocation = Server::Coord{12, 7}};
  // The fractions check that coordinates are cut, not rounded: 12.6 and 7.9 read as [12,7].
  const Server::Task away{.startLocation = Server::FloatCoord{12.6f, 7.9f}};
  const Vector2 here(3, 4);
  const struct {
    ArkStates state;
    std::optional<Vector2> place;
    const Server::Task* task;
    const char* text;
  } arks[] = {
      {ArkStates::Landed, {}, nullptr, "landed"},
      {ArkStates::Landed, here, nullptr, "Landed at [3,4]"},
      {ArkStates::Landed, here, &away, "landed"},
      {ArkStates::Docked, Me().CityLocation, nullptr, "Docked in City"},
      {ArkStates::Deploying, here, &fromHome, "On its way to [12,7]"},
      {ArkStates::Preparing, here, &fromHome, "Preparing to leave City"},
      {ArkStates::Returning, here, &away, "Coming home from [12,7]"},
  };
  // A landed ark names its place only when it has one and no task; otherwise the bare "landed"
  // remains.
  for (const auto& [state, place, task, text] : arks) {
    EXPECT_EQ(LocaliseArkState(state, place, task).ToString(), text);
  }
  // Returning names where the task started, here [40,25], and neither its end nor the present
  // place.
  EXPECT_EQ(LocaliseSquadState(SquadStates::Returning, here, &fromHome).ToString(),
            "Coming home from [40,25]");
  EXPECT_EQ(LocaliseSquadState(SquadStates::Reinforcing, here, &fromHome).ToString(),
            "Reinforcing");
}

}  // namespace
