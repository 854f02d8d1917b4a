/*
 * Drives the alliance state through pushed records, membership updates and requests whose answers
 * a test can hold back, refuse or replace. Player 1 starts in alliance a1. Changes of his
 * membership are written as words into one string, heard, which also takes the status codes of
 * answers, so it has to be emptied between steps. Lookups and requests finish over several frames
 * and are awaited with Until, whereas a push that needs no lookup takes effect at once.
 */
#include "model/alliance/AllianceState.h"

#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/ErrorTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/StateTest.h"
#include "model/notifications/NotificationState.h"
#include "model/player/PrerequisiteProgress.h"
#include "protocol/AllianceTrade.h"
#include "protocol/Rankings.h"
#include "support/ComeBackSoon.h"

namespace {

using testing::ElementsAre;
using testing::SizeIs;
using enum AllianceMemberLevels;
using Requests = Server::MultipleAllianceRequest;

class AllianceStateTest : public StateTest {
 protected:
  AllianceStateTest() {
    AllianceState::OnPlayerJoinedAlliance += {kNoOwner, [this] { heard += "joined "; }};
    AllianceState::OnPlayerLeftAlliance += {kNoOwner, [this] { heard += "left "; }};
    AllianceState::OnFormerAllianceOver += {kNoOwner, [this] { heard += "over "; }};
  }

  static AllianceState& State() { return *AllianceState::Instance; }
  // With false an unknown alliance gives null, whereas true hands out a busy placeholder and asks
  // the server for the record.
  static Ref<AllianceData> Known(const std::string& id) {
    return AllianceState::GetAlliance(id, false);
  }
  void PushAlliance(Server::Alliance record) {
    server.Push(Server::AllianceInfo{.alliance = std::move(record)});
  }
  /// The player is in no alliance.
  void BeFree() {
    // Losing the membership itself writes "left over ", which has to go before a test waits for an
    // answer in the same string.
    server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
    heard.clear();
  }
  static int Badge() {
    return NotificationState::UnseenNotifications[NotificationBadges::AllianceRequest];
  }
  AllianceState::Answered Status() {
    return {kNoOwner, [this](int status) { heard += std::to_string(status) + " "; }};
  }
  // Takes the text out as it returns it, so that the next call waits for a new answer instead of
  // finding the old one.
  std::string Answer() {
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    return std::exchange(heard, "");
  }
};

TEST_F(AllianceStateTest, KnowsThePlayersPlaceAfterTheLogin) {
  ASSERT_TRUE(AllianceState::me);
  EXPECT_EQ(AllianceState::me->Alliance()->AllianceName, "Lantern Watch");
  EXPECT_TRUE(AllianceState::me->MemberPermissions[AlliancePermissions::ManageRecruitment]);
  EXPECT_FALSE(AllianceState::me->MemberPermissions[AlliancePermissions::AssignLeaderRole]);
  EXPECT_EQ(Badge(), 1);
  EXPECT_EQ(Me().Alliance(), AllianceState::me->Alliance());
  EXPECT_FALSE(Me().IsAllianceLord());
  // Logging out clears the alliance without reporting that the player left it.
  SessionEvents::_onShutdown();
  EXPECT_FALSE(AllianceState::me);
  EXPECT_FALSE(Known("a1"));
  EXPECT_EQ(heard, "");
}

TEST_F(AllianceStateTest, LooksAlliancesUpInBatchesUntilTheAnswerIsThere) {
  world.game.Hold<Requests>();
  const Ref<AllianceData> alliance = AllianceState::GetAlliance("a2", true);
  EXPECT_TRUE(alliance->NetworkBusy);
  EXPECT_EQ(alliance->AllianceName, "");
  // With a2 this makes 21 ids, one more than fits into a request of 20, so the batch must split.
  for (int i = 1; i < 21; ++i) AllianceState::GetAlliance("x" + std::to_string(i), true);
  Frames(30, 0.1);
  world.game.Cut();  // before the answer
  world.game.Release();
  // The lookup must survive the break: the object handed out at the start is the one filled later,
  // and a further call returns it again.
  EXPECT_TRUE(Until([&] { return !alliance->NetworkBusy; }));
  EXPECT_EQ(alliance->AllianceName, "Mirefolk");
  EXPECT_EQ(AllianceState::GetAlliance("a2", true), alliance);
  std::size_t largest = 0;
  while (auto request = world.game.Take<Requests>()) {
    largest = std::max(largest, request->allianceIds.size());
  }
  EXPECT_EQ(largest, 20u);
}

TEST_F(AllianceStateTest, WaitsForNoAllianceThatTheAnswerLeavesOut) {
  // An empty result leaves "gone" out; the refusal set up at the end of the first round then meets
  // "refused". Either way the busy mark has to go, or whoever shows the alliance would wait for
  // good.
  world.game.On<Requests>(
      [](auto& client, const auto&) { client.Push(Server::MultipleAllianceResult()); });
  for (const char* id : {"gone", "refused"}) {
    const Ref<AllianceData> alliance = AllianceState::GetAlliance(id, true);
    EXPECT_TRUE(alliance->NetworkBusy);
    EXPECT_TRUE(Until([&] { return !alliance->NetworkBusy; })) << id;
    world.game.Refuse<Requests>();
  }
}

TEST_F(AllianceStateTest, TellsWhenThePlayerChangesHisAlliance) {
  const Server::Alliance other{.allianceId = "a2",
                               .members = {{.playerId = "1", .memberLevel = Member}}};
  // The record of a2 lists player 1 while he still belongs to a1, so the old alliance ends without
  // "left " or "joined ".
  PushAlliance(other);  // a merge moves him straight on
  EXPECT_EQ(std::exchange(heard, ""), "over ");
  EXPECT_EQ(Me().AllianceId, "a2");
  // The removal from a1 comes late and names an alliance he is no longer in, so it must not take
  // him out of a2.
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
  EXPECT_EQ(heard, "");
  EXPECT_EQ(Me().AllianceId, "a2");
  PushAlliance(other);
  EXPECT_EQ(heard, "");

  server.Push(Server::AllianceMemberUpdate{.allianceId = "a2", .membersRemoved = {"1"}});
  EXPECT_EQ(std::exchange(heard, ""), "left over ");
  EXPECT_EQ(Me().AllianceId, "");
  EXPECT_EQ(Me().AllianceMemberLevel, AllianceMemberLevels());
  EXPECT_TRUE(Me().IsOnAllianceJoinCooldown());
  NotificationState::SetUnseenNotifications(NotificationBadges::AllianceHelp, 2);
  PushAlliance(other);
  EXPECT_EQ(heard, "joined ");
  EXPECT_EQ(NotificationState::UnseenNotifications[NotificationBadges::AllianceHelp], 2);
}

TEST_F(AllianceStateTest, RolesPassOn) {
  const Ref<AllianceData> alliance = Known("a1");
  EXPECT_EQ(alliance->LeaderPlayerId, "2");
  server.Push(Server::AllianceMemberUpdate{
      .allianceId = "a1",
      .membersUpdated = {{.playerId = "2", .memberLevel = Member, .memberRank = 5},
                         {.playerId = "3", .memberLevel = Leader, .memberRank = 1},
                         {.playerId = "8", .memberLevel = Member, .memberRank = 5}}});
  EXPECT_EQ(alliance->LeaderPlayerId, "3");
  EXPECT_EQ(alliance->GetMemberCounts()[Member], 3);
  EXPECT_EQ(alliance->GetMemberCounts()[Trademaster], 0);
  EXPECT_TRUE(Until([&] { return alliance->GetMemberNames()[Leader] == "Osric"; }));
  EXPECT_NE(alliance->GetMemberNames()[Trademaster], "Osric");

  // A record without members tells nothing of them.
  PushAlliance({.allianceId = "a1", .allianceName = "Renamed"});
  EXPECT_EQ(alliance->AllianceName, "Renamed");
  EXPECT_EQ(alliance->NoOfMembers(), 5);
  int changes = 0;
  AllianceState::OnMemberListUpdated += {kNoOwner, [&] { ++changes; }};
  // An empty list removes everybody only together with resetList, in contrast to the record above,
  // and listeners hear of it once rather than once per member.
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .resetList = true});
  EXPECT_EQ(alliance->NoOfMembers(), 0);
  EXPECT_EQ(changes, 1);
}

TEST_F(AllianceStateTest, KnowsOfTradesAsLongAsTheMembersStay) {
  const auto canDonate = [] { return PlayerState::Instance->CanDonateTo("3"); };
  PrerequisiteProgress::Counts.Set(PrerequisiteTypes::EntityLevel, {kNoOwner, [] { return 1; }});
  State().EnsureAllianceTradeRequested();
  EXPECT_TRUE(Until(canDonate));
  EXPECT_FALSE(PlayerState::Instance->CanDonateTo("1"));
  State().EnsureAllianceTradeRequested();
  const Server::Alliance record{
      .allianceId = "a1", .members = {{.playerId = "1"}, {.playerId = "3"}}, .tagLine = "New"};
  // Neither this record nor the ranking below carries trade data; both list player 3 again, and
  // what is known of his trades must outlive them.
  PushAlliance(record);
  EXPECT_TRUE(canDonate());
  server.Push(Server::TopAlliancesResult{.alliances = {record}});
  EXPECT_TRUE(canDonate());
  // Next takes the one request that was sent; finding none after it shows that the second Ensure
  // call did not ask again.
  server.Next<Server::RequestAllianceTrade>();
  EXPECT_FALSE(world.game.Take<Server::RequestAllianceTrade>());

  world.game.Hold<Server::RequestAllianceTrade>();
  // After the reset the same members come back without their trades. The state then asks by
  // itself, and holding the answer makes the gap visible.
  server.Push(Server::AllianceMemberUpdate{
      .allianceId = "a1", .membersUpdated = record.members, .resetList = true});
  EXPECT_FALSE(canDonate());
  world.game.Release();
  EXPECT_TRUE(Until(canDonate)) << "nobody has to ask again";
}

TEST_F(AllianceStateTest, AsksForTradesAgainWhenTheLineBreaksBeforeTheAnswer) {
  ComeBackSoon(world);
  world.game.Hold<Server::RequestAllianceTrade>();
  State().EnsureAllianceTradeRequested();
  // The request is open when the line goes. It must not count as done, or the trades would stay
  // unknown after the reconnection.
  LoseLine();
  EXPECT_TRUE(Until([] { return Known("a1")->GetMember("3")->CanTrade; }));
}

TEST_F(AllianceStateTest, SurplusIsSharedOutByWeight) {
  using Request = Server::ResourceRequest;
  const Request wood{.type = Resources::Wood, .weight = 1, .requested = 100, .received = 150};
  Request stone{
      .type = Resources::Stone, .weight = 3, .requested = 100, .queued = 10, .received = 20};
  auto received = [&](std::vector<Request> requests, Resources resource) {
    server.Push(
        Server::UpdateAllianceTrade{.trades = {{.playerId = "3", .requestedResources = requests}}});
    return Known("a1")->GetMember("3")->CalculateWeightedReceivedResourceAmount(resource);
  };
  // Wood has 150 of 100, a surplus of 50. With weights 1 and 3, stone gets three quarters, 37.5,
  // on top of 20 received and 10 queued: 67.5, rounded to 68. Wood itself is held at the 100
  // requested.
  EXPECT_EQ(received({wood, stone}, Resources::Stone), 68);
  EXPECT_EQ(received({wood, stone}, Resources::Wood), 100);
  // The amount is kept in 32 bits and wraps: 5,000,000,000 - 4,294,967,296 = 705,032,704.
  stone.requested = 5'000'000'000;
  received({stone}, Resources::Stone);
  EXPECT_EQ(Known("a1")->GetMember("3")->RequestedResources[Resources::Stone].Requested,
            705'032'704);
  // A weight of 0 earns no share of wood's surplus of 9, so stone stays at 20 + 10 = 30.
  stone.weight = 0;
  EXPECT_EQ(received({{.type = Resources::Wood, .received = 9}, stone}, Resources::Stone), 30);
}

TEST_F(AllianceStateTest, InvitationsAppearAlthoughNobodyKnowsTheAlliance) {
  BeFree();
  auto invite = [this](const std::string& id) {
    return Server::AllianceRequestAdded{
        .allianceId = id,
        .request = Server::AllianceMemberRequestDefinition{
            .playerId = "1", .timeOfRequest = In(0), .invitation = true}};
  };
  const Server::MultipleAllianceResult known{.alliances = {{.allianceId = "a2",
                                                            .members = {{.playerId = "5"}},
                                                            .requests = {*invite("a2").request}}}};
  // The invitation names just an id, so the state has to look a2 up first; this handler supplies
  // the record, which lists the invitation too.
  world.game.On<Requests>([known](auto& client, const auto&) { client.Push(known); });
  server.Push(invite("a2"));
  EXPECT_TRUE(Until([&] { return State().RequestedAlliances.size() == 1; }));
  EXPECT_EQ(Badge(), 1);
  server.Push(invite("a1"));
  // A repeated invitation from the same alliance counts once, in the list and on the badge.
  server.Push(invite("a1"));
  EXPECT_THAT(State().RequestedAlliances, SizeIs(2));
  EXPECT_EQ(Badge(), 2);
  EXPECT_EQ(AllianceData::GetAllianceMemberLevel(Known("a2"), "1"), Request);
  server.Push(Server::AllianceRequestRemoved{.allianceId = "a2", .playerId = "1"});
  EXPECT_THAT(State().RequestedAlliances, ElementsAre(Known("a1")));
  EXPECT_EQ(Badge(), 1);
}

TEST_F(AllianceStateTest, OnlyRecruitersSeeHowManyWantToJoin) {
  auto push = [&](int rank) {
    PushAlliance({.allianceId = "a1",
                  .members = {{.playerId = "1", .memberRank = rank}},
                  .requests = {{.playerId = "7", .timeOfRequest = 500},
                               {.playerId = "8", .timeOfRequest = 501}},
                  .mergeInRequests = {{.allianceId = "a2", .timeOfRequest = 900}}});
    return Badge();
  };
  PushMe([](Server::Player& me) { me.lastAllianceRequestCheckTime = 500; });
  // The last check was at 500, so the request of that very second is old; 501 and the merge at 900
  // make 2. At rank 3 the same record shows 0, since the right to recruit is missing.
  EXPECT_EQ(push(2), 2);
  EXPECT_EQ(push(3), 0);
}

TEST_F(AllianceStateTest, RefusedRequestsFreeTheAlliance) {
  BeFree();
  AllianceState::GetAlliance("a2", true);
  EXPECT_TRUE(Until([] { return !Known("a2")->NetworkBusy; }));
  world.game.Refuse<Server::RequestJoinAlliance>();
  State().RequestJoinAlliance("a2", "Hello", false, Status());
  // The alliance is busy from the call until its answer, and a refusal has to lift the mark too.
  EXPECT_TRUE(Known("a2")->NetworkBusy);
  EXPECT_EQ(Answer(), "1 ");
  EXPECT_FALSE(Known("a2")->NetworkBusy);
  EXPECT_EQ(server.Next<Server::RequestJoinAlliance>().message, "Hello");

  // One that is gone disappears from all lists.
  State().RefreshTopAlliances();
  EXPECT_TRUE(Until([&] { return State().TopAlliances.size() == 2; }));
  const int notFound = int(ErrorTypes::ALLIANCE_NOT_FOUND);
  // Cancelling sends LeaveAlliance, so the refusal is set up for that message. This status makes
  // the state drop a2 altogether, from the ranking as well as from the known alliances.
  world.game.Refuse<Server::LeaveAlliance>(notFound);
  State().CancelJoinRequest("a2", Status());
  EXPECT_EQ(Answer(), std::to_string(notFound) + " ");
  EXPECT_THAT(State().TopAlliances, ElementsAre(Known("a1")));
  EXPECT_FALSE(Known("a2"));
}

TEST_F(AllianceStateTest, InvitesWhoIsFreeAndHasNotAsked) {
  auto player = [](const std::string& id) { return PlayerState::GetPlayer(id, true); };
  for (const char* id : {"5", "7", "8"}) player(id);
  EXPECT_TRUE(Until([&] { return !player("8")->NetworkBusy; }));
  auto mayInvite = [&](const std::string& id) {
    return AllianceState::CanInvitePlayerToAlliance(player(id), PlayerState::me);
  };
  EXPECT_TRUE(mayInvite("8"));
  EXPECT_FALSE(mayInvite("7"));  // has asked
  EXPECT_FALSE(mayInvite("5"));  // belongs to others
  EXPECT_FALSE(mayInvite("1"));
  heard.clear();
  State().InvitePlayerToAlliance(player("5"), PlayerState::me, "", Status());
  EXPECT_EQ(Answer(), std::to_string(int(ErrorTypes::ALLIANCE_CANNOT_INVITE_PLAYER)) + " ");
  State().InvitePlayerToAlliance(player("8"), PlayerState::me, "", Status());
  EXPECT_EQ(Answer(), "0 ");
  EXPECT_FALSE(mayInvite("8"));
}

// Dialogs show the record of a message that may be old.
TEST_F(AllianceStateTest, ACopyOfAnAllianceClaimsNobody) {
  const AllianceData copy(Server::Alliance{.allianceId = "a2", .members = {{.playerId = "1"}}});
  EXPECT_EQ(copy.NoOfMembers(), 1);
  EXPECT_EQ(Me().AllianceId, "a1");
}

TEST_F(AllianceStateTest, AsksForThePowerEveryTwoMinutes) {
  const Ref<AllianceData> alliance = Known("a1");
  int updates = 0;
  AllianceState::OnAllianceUpdated += {kNoOwner, [&] { ++updates; }};
  alliance->GetPowerBreakdown();
  alliance->GetPowerBreakdown();
  // The two calls share one request. Its answer must not raise OnAllianceUpdated: with updates
  // above 0 the condition could never become true and the wait would fail.
  EXPECT_TRUE(Until([&] { return updates == 0 && alliance->GetStat(Stats::Power) == 11680; }));
  server.Next<Server::RequestAlliancePowerBreakdown>();
  Frames(3);
  EXPECT_FALSE(world.game.Take<Server::RequestAlliancePowerBreakdown>());
  // 121 seconds is just past the two minutes during which no new request is sent.
  Skip(121);
  alliance->GetPowerBreakdown();
  server.Next<Server::RequestAlliancePowerBreakdown>();
}

TEST_F(AllianceStateTest, FoundsJoinsAndLeaves) {
  State().LeaveAlliance("a1", Status());
  EXPECT_TRUE(Until([] { return !AllianceState::me; }));
  // The blanks around the name are cut off before the alliance is founded.
  State().CreateAlliance("  Northwind ");
  EXPECT_TRUE(Until([] { return bool(AllianceState::me); }));
  EXPECT_EQ(AllianceState::me->Alliance()->AllianceName, "Northwind");
  EXPECT_TRUE(Me().IsAllianceLord());
  State().LeaveAlliance(Me().AllianceId);
  EXPECT_TRUE(Until([] { return !AllianceState::me; }));
  State().RequestJoinAlliance("a2", "", false);  // open to all
  EXPECT_TRUE(Until([] { return Me().AllianceId == "a2"; }));
}

}  // namespace
