/*
 * Checks how pushed alliance help requests turn into a badge count and a lookup by entity. The
 * fixture sets a pause of 30 seconds between refreshes of the badge and lets it pass once, so that
 * a test's first push already counts. The requests then go through the test server, and the tests
 * read the outcome from the shared state and the notification counters.
 */
#include "model/alliance/AllianceHelpState.h"

#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "model/StateFacts.h"
#include "model/StateTest.h"
#include "model/notifications/NotificationState.h"
#include "net/SessionEvents.h"
#include "protocol/Alliance.h"
#include "protocol/AllianceHelp.h"
#include "protocol/Definitions.h"

namespace {

class AllianceHelpStateTest : public StateTest {
 protected:
  static constexpr int kPause = 30;

  AllianceHelpStateTest() {
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::AllianceHelpNotificationRefreshDurationSeconds,
                            .value = std::to_string(kPause)}}});
    // Requests made before this moment, 60 seconds ago, count as seen, which is what keeps the
    // hour-old one off the badge.
    PushMe([](Server::Player& me) { me.lastHelpRequestCheckTime = In(-60); });
    Skip(kPause);  // since the login
  }

  static Server::AllianceHelpRequest Request(std::string id, std::string playerId,
                                             std::vector<std::string> contributors = {},
                                             double requested = 0) {
    return {.id = id,
            .playerId = playerId,
            .contributors = contributors,
            .contributionLimit = 3,
            .requestTime = In(requested),
            .type = Entities::Castle,
            .entityId = "of " + id};
  }
  void Push(std::vector<Server::AllianceHelpRequest> requests) {
    server.Push(Server::UpdateAllianceHelp{.helpRequests = std::move(requests)});
  }
  static int Badge() {
    return NotificationState::UnseenNotifications[NotificationBadges::AllianceHelp];
  }
  static AllianceHelpState& State() { return *AllianceHelpState::Instance; }
};

TEST_F(AllianceHelpStateTest, TheBadgeCountsWhatIsNewAndCanBeHelped) {
  // One of the five counts: the others are older than the last check, the player's own, filled
  // with 3 of 3 contributors, or already helped by player 1.
  Push({Request("new", "2", {"3"}), Request("old", "2", {}, -3600), Request("own", "1"),
        Request("full", "2", {"3", "4", "5"}), Request("helped", "2", {"1"})});
  EXPECT_EQ(Badge(), 1);
  Push({Request("next", "3")});
  EXPECT_EQ(Badge(), 0) << "too soon for news";
  Skip(kPause);
  Push({Request("later", "3"), Request("last", "4")});
  EXPECT_EQ(Badge(), 2);
  // The shutdown ends the running pause too, so the next push counts without a Skip.
  SessionEvents::_onShutdown();
  PushMe([](Server::Player&) {});
  Push({Request("for the next player", "3")});
  EXPECT_EQ(Badge(), 1);
}

TEST_F(AllianceHelpStateTest, KnowsWithWhatTheAllianceHelps) {
  Push({Request("a", "1"), Request("b", "2")});
  EXPECT_TRUE(StateFacts::AllianceHelpRequested("of a"));
  // An id nobody knows is passed over and does not keep "a" from being removed.
  server.Push(Server::UpdateAllianceHelp{.removedRequests = {"a", "unknown"}});
  EXPECT_FALSE(StateFacts::AllianceHelpRequested("of a"));
  EXPECT_TRUE(State().FindHelpForEntity("of b"));
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
  EXPECT_TRUE(State().HelpRequests.empty()) << "of the former alliance";
}

}  // namespace
