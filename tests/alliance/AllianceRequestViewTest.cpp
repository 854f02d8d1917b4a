/*
 * Checks the rows in which an alliance sees who wants to join or merge with it: when a row can be
 * accepted, refused or withdrawn, and that it is free again after a cancelled or failed attempt.
 * PushAlliances sets up the two alliances of a merge, First gives the row at the top, and the
 * handlers put on world.game decide how the server answers.
 */
#include "alliance/requests/AllianceRequestView.h"

#include "enums/Stats.h"
#include "model/PagesTest.h"
#include "model/alliance/AllianceState.h"

namespace {

using enum GuiPageIdentifier;

class AllianceRequestViewTest : public PagesTest {
 protected:
  // Loads the other alliance first, since a merge depends on its members too. EXPECT_TRUE is used
  // because the ASSERT macros return from their function, which a constructor does not allow.
  AllianceRequestViewTest() {
    AllianceState::GetAlliance("a2", true);
    EXPECT_TRUE(Until([] { return !AllianceState::GetAlliance("a2", true)->NetworkBusy; }));
  }
  using Change = std::function<void(Server::Alliance& own, Server::Alliance& other)>;
  /// The other alliance wants to merge into the player's own.
  void PushAlliances(const Change& change) {
    auto records = world.Read<Server::MultipleAllianceResult>("alliances").alliances;
    // Without wishes of single players, the merge is the only row, and so the one that First
    // returns.
    records[0].requests.clear();
    records[0].mergeInRequests = {{.allianceId = "a2", .timeOfRequest = 1'700'000'000'000}};
    // Runs last, so a test can also undo the merge that was just set up.
    change(records[0], records[1]);
    for (const auto& record : records) server.Push(Server::AllianceInfo{.alliance = record});
  }
  // Looks the rows up at each call, because news may have changed the list since the last one.
  AllianceRequestView& First() {
    const auto views = The<DynamicListView<AllianceRequestView>>("requests").Views();
    EXPECT_FALSE(views.empty());
    return views[0];
  }
};

TEST_F(AllianceRequestViewTest, OnlyFreeAlliancesWithEnoughRoomMerge) {
  OpenPage(s_menu_alliance_members);
  Press("requests_tab");
  // Takes the old limit out first, so that just one stat of this type remains.
  const auto setRoom = [](Server::Alliance& own, float room) {
    std::erase_if(own.stats, [](const auto& stat) { return stat.type == Stats::MaxMembers; });
    own.stats.push_back({.type = Stats::MaxMembers, .value = room});
  };
  const Server::Subjugator lord{.subjugatorId = "9", .isPlayer = true};
  // The own alliance has 4 members and the other 2. Room for 6 is just enough, room for 5 is not;
  // a holder on either side forbids the merge whatever the room.
  const struct {
    const char* what;
    Change change;
    bool canAccept;
  } cases[] = {
      {"4 + 2 fit", [&](auto& own, auto&) { setRoom(own, 6); }, true},
      {"one too many", [&](auto& own, auto&) { setRoom(own, 5); }, false},
      {"subjugated", [&](auto& own, auto&) { own.subjugator = lord; }, false},
      {"they are", [&](auto&, auto& other) { other.subjugator = lord; }, false},
  };
  for (const auto& [what, change, canAccept] : cases) {
    PushAlliances(change);
    EXPECT_EQ(First().CanAcceptRequest, canAccept) << what;
    // Saying no stays possible in each of these cases.
    EXPECT_TRUE(First().CanRejectRequest) << what;
  }
}

TEST_F(AllianceRequestViewTest, AMergeIsAskedAboutBeforeItIsAccepted) {
  PushAlliances([](auto&, auto&) {});
  // The request is taken without an answer, so the alliances stay as they are and only the sending
  // counts.
  world.game.On<Server::AcceptRequestMergeAlliance>([](auto&, const auto&) {});
  OpenPage(s_menu_alliance_members);
  Press("requests_tab");
  Press("requests/accept");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Press("cancel");
  ASSERT_TRUE(Shows(None));
  // After cancelling, the row must be free again, or the second press would do nothing.
  EXPECT_FALSE(First().Busy);
  Press("requests/accept");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Press("ok");
  EXPECT_EQ(server.Next<Server::AcceptRequestMergeAlliance>().allianceId, "a2");
}

TEST_F(AllianceRequestViewTest, WhoCannotBeLetInStaysInTheList) {
  OpenPage(s_menu_alliance_members);
  Press("requests_tab");
  world.game.Refuse<Server::AcceptRequestJoinAlliance>();
  Press("requests/accept");
  ASSERT_TRUE(Shows(s_dialog_general_info)) << "which is said";
  Press("ok");
  // Looks at the row again, which must still be there and ready for another try.
  EXPECT_FALSE(First().Busy);
}

/// By the second tap, the next player stands there.
TEST_F(AllianceRequestViewTest, ADoubleTapRefusesOne) {
  // Takes the wish away as soon as it is refused, which moves the next row under the finger.
  world.game.On<Server::RemoveAllianceMember>([](auto& client, const auto& request) {
    client.Push(
        Server::AllianceRequestRemoved{.allianceId = "a1", .playerId = request.removePlayerId});
  });
  // Made an int, so that the difference below is signed.
  const auto waiting = [] { return int(AllianceState::me->Alliance()->Requests.size()); };
  OpenPage(s_menu_alliance_members);
  Press("requests_tab");
  // Taps 0.1 s apart count as one and refuse one player; 1 s apart they are two and refuse two.
  // The three players are sent before each round, so that enough are waiting both times.
  for (const auto& [secondsBetween, refused] : {std::pair(0.1, 1), std::pair(1.0, 2)}) {
    for (const char* id : {"7", "8", "9"}) {
      server.Push(Server::AllianceRequestAdded{
          .allianceId = "a1", .request = Server::AllianceMemberRequestDefinition{.playerId = id}});
    }
    Frames(20, 0.05);
    const int before = waiting();
    TapTwice(On(*First().Object().Find("refuse")), secondsBetween);
    EXPECT_EQ(before - waiting(), refused) << secondsBetween << " s between the taps";
  }
}

TEST_F(AllianceRequestViewTest, TheOwnWishToMergeCanOnlyBeWithdrawn) {
  PushAlliances([](auto& own, auto&) {
    // Turns the direction around: no wish comes in, and the own one goes out. The alliance is full
    // with 4 of 4, yet the row must not complain about room, as there is nothing to accept.
    own.mergeInRequests.clear();
    own.mergeOutRequests = {"a2"};  // who has no room for them, but does not need any
    own.stats = {{.type = Stats::MaxMembers, .value = 4}};
  });
  OpenPage(s_menu_alliance_members);
  Press("requests_tab");
  EXPECT_FALSE(First().CanAcceptRequest || First().InsufficientRoomToAccept);
  EXPECT_FALSE(First().HasTime);
  Press("requests/withdraw");
  EXPECT_EQ(server.Next<Server::RemoveMergeAllianceRequest>().allianceId, "a2");
  // The wish must also leave the player's own data, not just be sent as withdrawn.
  EXPECT_TRUE(Until([] { return AllianceState::me->Alliance()->MergeOutRequests.empty(); }));
}

}  // namespace
