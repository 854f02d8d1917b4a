/*
 * Checks the smaller alliance views against the test world, where the player belongs to "a1".
 * Permissions compare a member's rank with the rank that the definitions require, and lower
 * numbers stand higher. The views follow pushes for either side, while the deferred view fetches
 * an alliance it doesn't have and the ranking view compares entries by rank.
 */
#include "definitions/AllianceDefinitions.h"
#include "enums/AlliancePermissions.h"
#include "model/alliance/AllianceState.h"
#include "protocol/Definitions.h"
#include "support/GameTest.h"
#include "views/alliance/AlliancePermissionLookup.h"
#include "views/rankings/AlliancePowerRankingView.h"
#include "views/alliance/DeferredAllianceView.h"
#include "views/alliance/LocalPlayerAllianceView.h"

namespace {

using enum AlliancePermissions;

class AllianceViewsTest : public GameTest {};

TEST_F(AllianceViewsTest, ShowWhatThePlayerMayDo) {
  SceneObject& object = SceneObject::New("views");
  const auto& view = object.Add<LocalPlayerAllianceView>();
  EXPECT_TRUE(view.InAlliance);
  EXPECT_EQ(view.MemberRank, 2);
  EXPECT_TRUE(view.Permissions.At(ManageRecruitment));
  // ManageRecruitment needs rank 2 in this world, so going from 2 to 3 loses it.
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a1",
                                           .membersUpdated = {{.playerId = "1", .memberRank = 3}}});
  EXPECT_FALSE(view.Permissions.At(ManageRecruitment));
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
  EXPECT_FALSE(view.InAlliance);
}

TEST_F(AllianceViewsTest, RanksFollowTheDefinitions) {
  const auto& lookup = SceneObject::New("views").Add<AlliancePermissionLookup>();
  EXPECT_EQ(lookup.RankRequired.At(ManageRecruitment), 2);
  server.Push(Server::UpdateGameDefinitions{
      .alliancePermissions = {{.type = ManageRecruitment, .allianceRankRequired = 4}}});
  EXPECT_EQ(lookup.RankRequired.At(ManageRecruitment), 4);
}

TEST_F(AllianceViewsTest, AnAllianceThatIsNotKnownIsAskedFor) {
  auto& view = SceneObject::New("views").Add<DeferredAllianceView>();
  view.SetItem("a2");
  EXPECT_TRUE(view.Loading);
  // Frames have to run while waiting, or the view would not get on with its loading.
  EXPECT_TRUE(TestServer::WaitUntil([&] {
    Frames(1, 0.1);
    return !view.Loading;
  }));
  EXPECT_EQ(view.Alliance.Value()->AllianceName, "Mirefolk");
  // An empty id clears the alliance shown before.
  view.SetItem("");
  EXPECT_FALSE(view.Alliance.Value());
}

TEST_F(AllianceViewsTest, RankingsTellWhoIsWhereAndWhatIsTheirs) {
  auto& own = SceneObject::New("own").Add<AlliancePowerRankingView>();
  auto& other = SceneObject::New("other").Add<AlliancePowerRankingView>();
  // Holds before an entry is set, so it doesn't come from one.
  EXPECT_EQ(own.MembersMax, 20);
  // The total is more than 32 bits can hold, so a narrower field on the way would spoil it.
  own.SetItem(New<Server::AlliancePowerRankingEntry>(Server::AlliancePowerRankingEntry{
      .rank = 2, .allianceId = "a1", .power = Server::AlliancePower{.total = 5'000'000'000}}));
  other.SetItem(New<Server::AlliancePowerRankingEntry>(
      Server::AlliancePowerRankingEntry{.rank = 1, .allianceId = "a2"}));
  EXPECT_TRUE(own.IsMyAlliance);
  EXPECT_EQ(own.PowerTotal, 5'000'000'000);
  EXPECT_FALSE(other.IsMyAlliance);
  // Rank 2 sorts after rank 1, whoever's alliance it is.
  EXPECT_GT(own.CompareTo(&other), 0);
}

}  // namespace
