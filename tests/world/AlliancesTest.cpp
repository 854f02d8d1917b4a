// Alliances of the local world, and what changes for the player with his own.
#include "FeatureTest.h"
#include "engine/language/CRCUtils.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/LeaderboardPeriods.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/alliance/AllianceHelpState.h"
#include "model/alliance/AllianceState.h"
#include "model/entities/EntityState.h"
#include "protocol/Alliance.h"
#include "protocol/AllianceResearch.h"
#include "world/Pace.h"

namespace {

// The entity has no enumerator of its own here; its value is the id made from its name.
constexpr auto kSharedAxes = Entities(CRCUtils::GenerateInt("SharedAxes"));

/// Stands before the world, so that it begins with it.
struct QuickPace {
  explicit QuickPace(double factor) { Pace::factor = factor; }
  // The factor is static and would otherwise carry over to the next test.
  ~QuickPace() { Pace::factor = 1; }
};

/// Alliances decide at once.
class AlliancesTest : private QuickPace, public FeatureTest {
 protected:
  // Bases are constructed in the order they are listed and destroyed in reverse. The factor is
  // thus set before FeatureTest begins and reset only after it has ended. Swapping the two bases
  // would start the world at the old pace.
  explicit AlliancesTest(double pace = 0.05) : QuickPace(pace) {}

  static AllianceState& State() { return *AllianceState::Instance; }
  // Gives -1 where the player's state has no such node, which differs from a node at level 0 that
  // an alliance has yet to research.
  static int LevelOfResearch() {
    const Ref<Entity> node = EntityState::Instance->EntitiesByType[kSharedAxes];
    return node ? node->Level : -1;
  }
  static int WishesForHelp() { return int(AllianceHelpState::Instance->HelpRequests.size()); }
};

TEST_F(AlliancesTest, AnAcceptedMemberHasHisRole) {
  // Sending is only the start: the change comes back later, so the tests wait for the state to
  // show it.
  GameServer4X::Send(Server::AcceptRequestJoinAlliance{.requestPlayerId = "7"});
  EXPECT_TRUE(Until([] {
    const Ref<Player> player = PlayerState::GetPlayer("7", false);
    return player && player->AllianceId == "a1" &&
           player->AllianceMemberLevel == AllianceMemberLevels::Member;
  }));
}

TEST_F(AlliancesTest, EachHasItsOwnResearchPowerAndWishesForHelp) {
  ASSERT_EQ(LevelOfResearch(), 2);
  ASSERT_EQ(WishesForHelp(), 3);
  State().LeaveAlliance("a1");
  // Leaving must take the research away as well, so the wait covers both. Otherwise level 2 of the
  // old alliance could be mistaken for that of the new one.
  ASSERT_TRUE(Until([] { return !AllianceState::me && LevelOfResearch() == -1; }));
  State().CreateAlliance("Northwind");
  ASSERT_TRUE(Until([] { return bool(AllianceState::me); }));
  EXPECT_TRUE(Until([] { return LevelOfResearch() == 0; }));
  // The founder is the only member, so the alliance's power is his own.
  EXPECT_EQ(AllianceState::me->Alliance()->GetStat(Stats::Power), float(Me().Power));
  EXPECT_EQ(WishesForHelp(), 0);

  State().LeaveAlliance(Me().AllianceId);
  ASSERT_TRUE(Until([] { return !AllianceState::me; }));
  GameServer4X::Send(Server::RequestJoinAlliance{.allianceId = "a1"});
  // The old alliance has kept its level 2 and its three wishes while the player was away, and he
  // sees them again on his return.
  EXPECT_TRUE(Until([] { return LevelOfResearch() == 2 && WishesForHelp() == 3; }));
}

TEST_F(AlliancesTest, WhatThePlayerGivesForResearchCountsInHisAlliance) {
  std::optional<Server::AllianceDonationLeaderboard> ranking;
  GameServer4X::_onAllianceDonationLeaderboardReceived +=
      {kNoOwner, [&](const auto& told) { ranking = told; }};
  const auto points = [&] {
    // The last answer is dropped before each request, or the wait would end at once with the old
    // ranking.
    ranking.reset();
    GameServer4X::Send(
        Server::RequestAllianceDonationLeaderboard{.period = LeaderboardPeriods::Daily});
    EXPECT_TRUE(Until([&] { return ranking.has_value(); }));
    std::vector<std::pair<std::string, int>> all;
    for (const auto& one : ranking->entries) all.emplace_back(one.playerId, one.researchPoints);
    return all;
  };
  using Points = std::vector<std::pair<std::string, int>>;
  GameServer4X::Send(
      Server::RequestDonateToResearchNode{.entityType = kSharedAxes,
                                          .level = 2,
                                          .donation = {{.type = Resources::Wood, .amount = 100}}});
  // The entries come with the highest points first, and the comparison covers their order too.
  EXPECT_EQ(points(), (Points{{"2", 180}, {"1", 130}, {"3", 90}, {"4", 10}}));

  State().LeaveAlliance("a1");
  ASSERT_TRUE(Until([] { return !AllianceState::me; }));
  State().CreateAlliance("Northwind");
  ASSERT_TRUE(Until([] { return bool(AllianceState::me); }));
  // The points belong to the alliance they were given in, so a new one starts with an empty
  // ranking.
  EXPECT_EQ(points(), Points());
}

TEST_F(AlliancesTest, AFoundersGuestsComeAndAnotherAllianceTakesThemIn) {
  State().LeaveAlliance("a1");
  ASSERT_TRUE(Until([] { return !AllianceState::me; }));
  State().CreateAlliance("Northwind");
  ASSERT_TRUE(Until([] { return bool(AllianceState::me); }));
  // The id is copied because the merge at the end changes the player's alliance.
  const std::string own = Me().AllianceId;
  const auto isIn = [](const std::string& alliance, const char* player) {
    const Ref<AllianceData> known = AllianceState::GetAlliance(alliance, false);
    return known && known->GetMember(player);
  };
  GameServer4X::Send(Server::InviteToAlliance{.playerId = "8"});
  EXPECT_TRUE(Until([&] { return isIn(own, "8"); }));
  // An invited player becomes a member without leaving a request to join behind.
  EXPECT_FALSE(AllianceState::GetAlliance(own, false)->HasJoinRequest("8"));

  State().RequestMergeAlliance("a2", "", {});
  // The merge takes over the whole alliance: the player changes to a2, and so does the guest he
  // had invited.
  EXPECT_TRUE(Until([&] { return Me().AllianceId == "a2" && isIn("a2", "8"); }));
}

class LateAlliancesTest : public AlliancesTest {
 protected:
  // This factor is a thousand times smaller than the usual 0.05, so work that still runs in the
  // other tests is over here.
  LateAlliancesTest() : AlliancesTest(0.00005) {}
};

TEST_F(LateAlliancesTest, OthersNeedNoHelpOnceTheirWorkIsDone) {
  // The other fixture starts with three wishes. Here they vanish without anyone helping, simply
  // because the work behind them has ended.
  EXPECT_TRUE(Until([] { return WishesForHelp() == 0; }));
}

}  // namespace
