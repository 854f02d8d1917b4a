/*
 * Exercises the handing out of alliance roles: which wishes are turned down with a warning, which
 * message reaches the server once the question is confirmed, and what the member view offers the
 * local player. Each test pushes an altered alliance record, lets the client take it in, and then
 * acts through AllianceRoles::Give or through a page. The two helpers around Give differ in the
 * dialog they expect: one reads the warning and closes it, the other confirms the question and
 * returns the message that was sent. Alliance changes do not pile up, because each push starts
 * again from the record that the simulated world holds.
 */
#include "alliance/members/AllianceRoles.h"

#include "alliance/members/AllianceMemberLevelDisplay.h"
#include "alliance/members/AllianceMemberView.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/Strings.h"
#include "model/PagesTest.h"
#include "model/alliance/AllianceState.h"
#include "texts/StringTable.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"

namespace {

using enum AllianceMemberLevels;
using testing::ElementsAre;
using testing::IsEmpty;

class AllianceRolesTest : public PagesTest {
 protected:
  // Waits until the names of players 2, 3 and 4 are there, so that no test starts with members who
  // are still unknown. The condition looks the player up again at each poll.
  AllianceRolesTest() {
    for (const char* id : {"2", "3", "4"}) {
      PlayerState::GetPlayer(id, true);
      EXPECT_TRUE(Until([=] { return !PlayerState::GetPlayer(id, true)->Name().empty(); }));
    }
  }
  /// The player's alliance with changes.
  void PushAlliance(const std::function<void(Server::Alliance&)>& change) {
    // This is a fresh copy of the stored record, so a test has to repeat whatever it still needs
    // from an earlier push.
    Server::Alliance record =
        world.Read<Server::MultipleAllianceResult>("alliances").alliances.front();
    change(record);
    server.Push(Server::AllianceInfo{.alliance = record});
  }
  static Ref<AllianceMember> MemberOf(const std::string& id) {
    return AllianceState::me->Alliance()->GetMember(id);
  }
  /// The warning that comes instead of the question.
  std::string Warning(AllianceMemberLevels role, const char* playerId = "4") {
    // Ends with all pages closed, so that a warning left over from one call can't be taken for the
    // answer to the next. "none" means that no general info dialog came up.
    AllianceRoles::Give(*MemberOf(playerId), role);
    if (!Shows(GuiPageIdentifier::s_dialog_general_info)) return "none";
    const auto dialog = Scenes::FindAll<GeneralInfoDialog>(SceneObject::Inactive::Skipped).front();
    const std::string text = dialog->InfoText;
    DialogSystem::CloseAllPages(true);
    return text;
  }
  Server::ChangeAllianceMemberLevel Request(const std::string& playerId,
                                            AllianceMemberLevels role) {
    AllianceRoles::Give(*MemberOf(playerId), role);
    EXPECT_TRUE(Shows(GuiPageIdentifier::s_dialog_confirmation));
    // A test may call this several times. The press on "ok" has to wait until the spinner of the
    // previous order no longer blocks touches.
    EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); })) << "the last one is open";
    Press("ok");
    return server.Next<Server::ChangeAllianceMemberLevel>();
  }
};

TEST_F(AllianceRolesTest, SomeRolesCantChangeHands) {
  const auto text = [](Strings id) { return StringTable::GetString(id); };
  // The handover is still running, with 60 seconds left, so leadership can't be promised a second
  // time, not even to the same member.
  const Server::AllianceRoleTransferDefinition toHim{
      .playerId = "4", .endTime = In(60), .targetRole = Leader};
  PushAlliance([&](auto& alliance) { alliance.transfers = {toHim}; });
  EXPECT_EQ(Warning(Leader), text(Strings::ALLIANCE_LEADERSHIP_TRANSFER_ALREADY_TRANSFERRING));

  // The record is read anew, so the handover from the step above is gone and the subjugator alone
  // causes the warning.
  PushAlliance([&](auto& alliance) {
    alliance.subjugator = Server::Subjugator{.subjugatorId = "5", .isPlayer = true};
  });
  EXPECT_EQ(Warning(Leader), text(Strings::ALLIANCE_RANKED_ROLE_TRANSFER_BLOCKED_BY_SUB));

  // An unchanged record takes the subjugator away again before the shield is tried.
  PushAlliance([](auto&) {});
  Server::Player shielded{.playerId = "4"};
  shielded.name = "Ysolde";
  shielded.allianceId = "a1";
  shielded.entrenchments = {{.type = EntrenchmentTypes::Holiday,
                             .phase = Server::EntrenchmentPhase{
                                 .type = EntrenchmentPhaseTypes::Active, .endTime = In(60)}}};
  server.Push(Server::UpdatePlayerData{.players = {shielded}});
  EXPECT_EQ(Warning(Leader), text(Strings::ALLIANCE_RANKED_ROLE_TRANSFER_BLOCKED_BY_SHIELD));

  EXPECT_EQ(Warning(Member, "2"), text(Strings::ALLIANCE_LEADER_LEAVE_ERROR))
      << "nobody would lead";

  // A role that the member already has leads to neither a question nor a warning. The frames give
  // a dialog the time to appear if one were coming.
  AllianceRoles::Give(*MemberOf("4"), Member);  // which she is
  Frames(5);
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(AllianceRolesTest, ARoleOnItsWayToSomebodyElseIsStopped) {
  // The handler does nothing, so the game leaves the roles as they are and each request below
  // meets the state that was pushed last.
  world.game.On<Server::ChangeAllianceMemberLevel>([](auto&, const auto&) {});
  // A negative endsIn gives a transfer whose end has already passed.
  const auto setTransfer = [&](const char* playerId, double endsIn) {
    PushAlliance([&](auto& alliance) {
      alliance.transfers = {
          {.playerId = playerId, .endTime = In(endsIn), .targetRole = Trademaster}};
    });
  };
  setTransfer("4", 60);
  // The transfer to 4 is still running while 1 is given the same role, so the message names 1 and
  // asks for the running transfer to be cancelled.
  const auto instead = Request("1", Trademaster);
  EXPECT_EQ(instead.changePlayerId, "1");
  EXPECT_TRUE(instead.cancelExistingTransfers);

  // Who has the role keeps it: the other one is given what she has.
  const auto kept = Request("3", Trademaster);
  EXPECT_EQ(kept.changePlayerId, "4");
  EXPECT_EQ(kept.memberLevel, Member);
  EXPECT_FALSE(kept.cancelExistingTransfers);

  setTransfer("4", -60);  // is over, and has nothing to say
  const auto now = Request("4", Trademaster);
  EXPECT_EQ(now.changePlayerId, "4");
  EXPECT_FALSE(now.cancelExistingTransfers);
}

TEST_F(AllianceRolesTest, ALeaderStopsHisHandoverWhereHeHasBegunIt) {
  PushAlliance([&](auto& alliance) {
    // The former leader steps down in the same record, which leaves the player as the one who
    // leads.
    alliance.members[0].memberLevel = Member;
    alliance.members[1].memberLevel = Leader;  // the player
    alliance.transfers = {{.playerId = "4", .endTime = In(60), .targetRole = Leader}};
  });
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_alliance_rank_player_selection,
       AllianceRankPlayerSelectionDialogParameters{Leader, AllianceState::me->Alliance()}});
  ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_alliance_rank_player_selection));
  // The player himself is chosen from the start. Giving him the role he is handing over means that
  // he keeps it, so the message makes 4 a Member, just as in the test above.
  EXPECT_EQ(*The<AllianceMembersListView>("candidates").Chosen, AllianceState::me);
  Press("give_role/choose");
  ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_confirmation));
  Press("ok");
  const auto kept = server.Next<Server::ChangeAllianceMemberLevel>();
  EXPECT_EQ(kept.changePlayerId, "4");
  EXPECT_EQ(kept.memberLevel, Member);
}

/// Ranks decide: 1 is the highest.
TEST_F(AllianceRolesTest, OfferWhatTheLocalMemberMayDo) {
  OpenPage(GuiPageIdentifier::s_menu_alliance_members);
  auto& view = The<AllianceMemberView>("chosen_member");
  // Each row sets the local player's role and rank and names the member he looks at. With rank 2
  // he may give 4 the roles from Trademaster down, but not his own or Leader. The row with rank 3
  // shows that mayChangeRank can be true while the list of roles is empty.
  const struct {
    AllianceMemberLevels role;
    int rank;
    const char* member;
    bool mayExpel, mayChangeRank;
    testing::Matcher<std::vector<AllianceMemberLevels>> roles;
  } cases[] = {
      {Officer1, 2, "4", true, true,
       ElementsAre(Trademaster, HarvestMaster, AlchemyMaster, Member)},
      {Officer1, 2, "2", false, false, IsEmpty()},
      {Officer1, 2, "1", false, false, IsEmpty()},
      {Trademaster, 3, "4", false, true, IsEmpty()},
      {Leader, 1, "1", false, false,
       ElementsAre(Leader, Officer1, Trademaster, HarvestMaster, AlchemyMaster, Member)},
  };
  for (const auto& [role, rank, member, mayExpel, mayChangeRank, roles] : cases) {
    PushAlliance([&](auto& alliance) {
      alliance.members[1].memberLevel = role;
      alliance.members[1].memberRank = rank;
    });
    // The member is looked up after the push, in the alliance as it stands then.
    The<AllianceMembersListView>("members").Chosen = MemberOf(member);
    const std::string who = "rank " + std::to_string(rank) + " looks at " + member;
    EXPECT_EQ(view.CanKick, mayExpel) << who;
    EXPECT_EQ(view.CanSetRank, mayChangeRank) << who;
    EXPECT_THAT(*view.AvailableMemberLevels, roles) << who;
  }
}

}  // namespace
