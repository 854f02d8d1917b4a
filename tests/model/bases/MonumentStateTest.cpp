/*
 * Sends monument updates and checks what MonumentState makes of them. An update puts a new
 * Monument in place of the old one, so a Ref taken earlier keeps its old values. The donation
 * records are held beside it and count as current until the next update. The fixture works on the
 * singleton itself, so the pushes within a test build on each other.
 */
#include "model/bases/MonumentState.h"

#include <gmock/gmock.h>

#include "core/TimeUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "enums/MonumentStates.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PrerequisiteProgress.h"
#include "protocol/Monument.h"
#include "support/GameTest.h"

namespace {

class MonumentStateTest : public GameTest {
 protected:
  // A finished monument at (5, 6); tests add to the returned update what they need before they
  // push it.
  static Server::AllianceMonumentUpdate AtLevel(int level) {
    return {.monumentId = "m",
            .location = Server::Coord{5, 6},
            .monumentState = MonumentStates::Completed,
            .level = level};
  }
  MonumentState& state = *MonumentState::Instance;
};

TEST_F(MonumentStateTest, HoldsTheMonumentAsItIsNow) {
  Server::AllianceMonumentUpdate update = AtLevel(2);
  // Of two totals for the same resource the later one counts: 7, not the sum of 12. A resource
  // that is not listed reads as 0.
  update.resourceTotals = {{.type = Resources::Wood, .amount = 5},
                           {.type = Resources::Wood, .amount = 7}};
  server.Push(update);
  const Ref<const Monument> before = state.Monument;
  EXPECT_EQ(before->ResourceTotals[Resources::Wood], 7);
  EXPECT_EQ(before->ResourceTotals[Resources::Stone], 0);
  EXPECT_EQ(before->NextTier()->level, 3);
  server.Push(AtLevel(3));
  EXPECT_EQ(before->Level, 2);
  EXPECT_TRUE(state.Monument->IsAtMaxLevel());
  const Server::Prerequisite needed{.prerequisiteType = PrerequisiteTypes::MonumentLevel,
                                    .level = 3};
  EXPECT_TRUE(PrerequisiteProgress::IsMet(needed));
  // Level 3 is the highest here, so there is no further tier and NextTier gives the present one
  // instead of nothing.
  EXPECT_EQ(state.Monument->NextTier(), state.Monument->Tier());

  // A deleted monument leaves no object at all, and the requirement is no longer met. An update
  // without any data does leave an object, but one that says it does not exist, so callers have to
  // check both.
  server.Push(Server::AllianceMonumentUpdate{.monumentState = MonumentStates::Deleted});
  EXPECT_FALSE(state.Monument);
  EXPECT_FALSE(PrerequisiteProgress::IsMet(needed));
  server.Push(Server::AllianceMonumentUpdate{});
  EXPECT_FALSE(state.Monument->Exists);
  AllianceState::OnFormerAllianceOver();
  EXPECT_FALSE(state.Monument);
}

TEST_F(MonumentStateTest, RecordsOfGiftsBelongToOneStateOfIt) {
  server.Push(AtLevel(1));
  server.Push(Server::MonumentDonationRecordsResult{.records = {{.recordId = "r"}}});
  EXPECT_TRUE(state.RecordsUpToDate);
  EXPECT_EQ(state.DonationRecords.size(), 1u);
  // The same update again is enough to make the records out of date; the contents are not
  // compared.
  server.Push(AtLevel(1));
  EXPECT_FALSE(state.RecordsUpToDate);
}

TEST_F(MonumentStateTest, KeepsThePlaceFreeThatItMovesTo) {
  Server::AllianceMonumentUpdate update = AtLevel(1);
  update.teleporting = Server::MonumentTeleport{
      .teleporting = true, .teleportingToLocation = Server::Coord{10, 10}, .cooldownEndTime = 5000};
  server.Push(update);
  struct Case {
    Vector2 place;
    // The target (10, 10) takes up the tiles from 9 to 11 in each direction. 11.9 still lies on
    // tile 11, while 8 and 12 are just outside.
    bool isWithin;
  } cases[] = {{{9, 9}, true}, {{11.9f, 11.9f}, true}, {{8, 10}, false}, {{12, 10}, false}};
  for (auto [place, isWithin] : cases) {
    EXPECT_EQ(state.IsLocationWithinMonumentTeleportLocation(place), isWithin) << place.x;
  }
  // Once the move is over the place is free again, even its centre, but the end of the cooldown is
  // still kept.
  update.teleporting->teleporting = false;
  server.Push(update);
  EXPECT_FALSE(state.IsLocationWithinMonumentTeleportLocation({10, 10}));
  EXPECT_EQ(state.Monument->TeleportCooldownEndTime, TimeUtils::FromUnixTime(5000));
}

}  // namespace
