// How players come into alliances and live in them, by touches.
#include "alliance/members/AllianceMemberLevelDisplay.h"
#include "alliance/members/AllianceMemberView.h"
#include "alliance/members/AllianceRankAssignDialog.h"
#include "alliance/members/AllianceRoles.h"
#include "alliance/requests/AllianceRequestView.h"
#include "engine/widgets/Text.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/PagesTest.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"
#include "protocol/Profile.h"
#include "ui/lists/DropDownBoxEntry.h"
#include "world/Pace.h"

namespace {

using enum GuiPageIdentifier;

/// Alliances decide at once.
struct QuickPace {
  // The factor is global, so the destructor has to put 1 back for the tests that follow.
  QuickPace() { Pace::factor = 0.001; }
  ~QuickPace() { Pace::factor = 1; }
};

// QuickPace is the first base, so it is constructed before PagesTest and destroyed after it. The
// short pace thus holds already while PagesTest sets itself up, and still while it is torn down.
class AllianceJourneysTest : private QuickPace, public PagesTest {
 protected:
  bool Reaches(GuiPageIdentifier page) {
    // The answer is kept before the extra frames run, which give the page time to settle before
    // the next touch.
    const bool isThere = Until(
        [=] { return MenuSystem::CurrentlyOpenPage() == page && !GuiPageLoader::IsLoading(); });
    Frames(10, 0.05);
    return isThere;
  }
  /// He has left his alliance long ago.
  void BeFree() {
    // Leaving takes effect only with the server's answer. The time is skipped after that, so that
    // all of it lies behind the leaving.
    AllianceState::Instance->LeaveAlliance("a1");
    ASSERT_TRUE(Until([] { return !AllianceState::me; }));
    Skip(100'000);
  }
  // Needs the player to be in an alliance, since it goes through his own entry. Somebody who is no
  // member gives an empty reference, which the tests use to ask who is in.
  static Ref<AllianceMember> MemberOf(const std::string& id) {
    return AllianceState::me->Alliance()->GetMember(id);
  }
  /// Of the member with that name, in the page's list.
  void Choose(const std::string& playerId) {
    // The row is found by PlayerId, not by the name it shows. The last check makes sure that the
    // tap has really put this member into "chosen_member", on whose buttons the tests press next.
    const auto row = The<AllianceMembersListView>("members").FindView(
        [&](const AllianceMemberView& one) { return one.Item()->PlayerId == playerId; });
    ASSERT_TRUE(row) << playerId;
    Tap(row->Object(), {0.2f, 0.5f});
    Frames(3);
    ASSERT_EQ(*The<AllianceMemberView>("chosen_member").PlayerId, playerId);
  }
  void PickRole(AllianceMemberLevels role) {
    // Entries are told apart by their text, and inactive ones are skipped. The first match is
    // tapped and ends the search; a role that is not in the list fails the test.
    for (const auto& entry : Scenes::FindAll<DropDownBoxEntry>(SceneObject::Inactive::Skipped)) {
      if (entry->GetText() == AllianceRoles::NameOf(role)) return Tap(entry->Object());
    }
    FAIL() << AllianceRoles::NameOf(role) << " is not offered";
  }
};

TEST_F(AllianceJourneysTest, TheAllianceThatThePlayerAsksLetsHimIn) {
  BeFree();
  // BeFree has just taken him out of an alliance, so his count of joined ones is sent anew,
  // without a value. The advert below depends on it.
  server.Push(Server::UpdatePlayerStats{.playerId = Me().PlayerId,
                                        .playerStats = {{.statType = Stats::AlliancesJoined}}});
  OpenAlliance::OpenAllianceMenu();
  ASSERT_TRUE(Shows(s_dialog_alliance_advert)) << "he was never in one";
  Press("stronger_together/look");
  ASSERT_TRUE(Shows(None));
  ASSERT_TRUE(Reaches(s_menu_alliance_info));

  Enter("wanted_name", "Lantern");
  Press("search");
  Press("found/ask");
  ASSERT_TRUE(Shows(s_dialog_alliance_join));
  Enter("ask_alliance/words", "May I come in?");
  Press("ask_alliance/send");
  // The words from the field must arrive in the request itself.
  EXPECT_EQ(server.Next<Server::RequestJoinAlliance>().message, "May I come in?");
  EXPECT_TRUE(Until([] { return bool(AllianceState::me); }));
  EXPECT_TRUE(Reaches(s_menu_alliance_overview));
}

TEST_F(AllianceJourneysTest, ARefusedWishToJoinIsToldAndCanBeSentAgain) {
  BeFree();
  const Ref<AllianceData> wanted = AllianceState::GetAlliance("a2", true);
  // The alliance is handed out at once but is busy until its data have come, so the dialog is
  // opened only afterwards.
  ASSERT_TRUE(Until([&] { return !wanted->NetworkBusy; }));
  world.game.Refuse<Server::RequestJoinAlliance>();
  DialogSystem::ShowPage({s_dialog_alliance_join, AlliancePageParameters{wanted}});
  ASSERT_TRUE(Shows(s_dialog_alliance_join));
  Enter("ask_alliance/words", "May I come in?");
  Press("ask_alliance/send");
  ASSERT_TRUE(Shows(s_dialog_general_info));
  // Closing the error leads back to the join dialog, where the words must still stand.
  Press("ok");
  ASSERT_TRUE(Shows(s_dialog_alliance_join));
  EXPECT_EQ(*The<InputField>("ask_alliance/words").text, "May I come in?");
}

TEST_F(AllianceJourneysTest, WhoFoundsAnAlliancePaysForItAndMayLeaveIt) {
  BeFree();
  OpenPage(s_menu_alliance_info);
  DialogSystem::CloseAllPages();
  // Taken before anything is paid, and copied into the condition below: founding costs 200, so
  // 1000 would become 800.
  const int gold = PlayerState::StockOf(Resources::Gold);
  Press("found_own");
  ASSERT_TRUE(Shows(s_dialog_alliance_create));
  // The spaces in front are dropped, and the two letters that remain are too few: the problem is
  // named and the button is off.
  Enter("found_alliance/field", "  Li");
  EXPECT_EQ(*The<InputField>("found_alliance/field").text, "Li");
  EXPECT_NE(*The<Text>("found_alliance/problem").text, "");
  EXPECT_FALSE(Usable("found_alliance/ok"));

  Enter("found_alliance/field", "The Heather Guard");
  EXPECT_EQ(*The<Text>("found_alliance/problem").text, "");
  Press("found_alliance/ok");
  // Two questions follow each other, first whether to found it and then whether to pay. Both are
  // answered by a button named "ok".
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Press("ok");
  ASSERT_TRUE(Shows(s_dialog_purchase_confirm));
  Press("ok");
  ASSERT_TRUE(Reaches(s_menu_alliance_overview));
  EXPECT_TRUE(Shows(None));
  EXPECT_EQ(AllianceState::me->Alliance()->AllianceName, "The Heather Guard");
  EXPECT_TRUE(Until([=] { return PlayerState::StockOf(Resources::Gold) == gold - 200; }));

  Press("alliance/leave");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Press("ok");
  EXPECT_TRUE(Reaches(s_menu_alliance_info));
  EXPECT_FALSE(AllianceState::me);
}

TEST_F(AllianceJourneysTest, WhoGivesAFreeRoleMustChooseSomebodyAndKeepsHisOwn) {
  using enum AllianceMemberLevels;
  server.Push(Server::AllianceMemberUpdate{
      .allianceId = "a1",
      .membersUpdated = {{.playerId = "3", .memberLevel = Member, .memberRank = 4}}});
  DialogSystem::ShowPage(
      {s_dialog_alliance_rank_player_selection,
       AllianceRankPlayerSelectionDialogParameters{Trademaster, AllianceState::me->Alliance()}});
  ASSERT_TRUE(Shows(s_dialog_alliance_rank_player_selection));
  Frames(10, 0.05);
  // Nobody is chosen at first, so the button is off until a row has been pressed. The player
  // himself must not be among the candidates.
  const auto& candidates = The<AllianceMembersListView>("candidates");
  EXPECT_FALSE(*candidates.Chosen);
  EXPECT_FALSE(Usable("give_role/choose"));
  EXPECT_EQ(std::ranges::count(candidates.Items(), AllianceState::me), 0);
  Press("candidates/member_row");
  Press("give_role/choose");
  EXPECT_TRUE(Shows(s_dialog_confirmation));
}

TEST_F(AllianceJourneysTest, ARefusalNeverExpelsWhomSomebodyElseHasLetIn) {
  OpenPage(s_menu_alliance_members);
  Press("requests_tab");
  Press("requests/accept");  // Bram
  EXPECT_TRUE(Until([] { return bool(MemberOf("7")); }));
  EXPECT_TRUE(Until([] { return !Usable("requests/accept"); }));

  server.Push(Server::AllianceRequestAdded{
      .allianceId = "a1",
      .request = Server::AllianceMemberRequestDefinition{.playerId = "8", .timeOfRequest = 5}});
  const auto rows = The<DynamicListView<AllianceRequestView>>("requests").Views();
  // Player 7 has been let in, so the only row is that of player 8.
  ASSERT_EQ(rows.size(), 1u);
  Tap(rows[0].Object(), {0.2f, 0.5f});
  ASSERT_TRUE(Shows(s_dialog_alliance_request));
  // Somebody else lets player 8 in while the dialog about him is open. Refusing a wish and
  // expelling a member use the same request, RemoveAllianceMember, so sending it now would throw
  // the new member out.
  server.Push(Server::AllianceRequestRemoved{.allianceId = "a1", .playerId = "8"});
  server.Push(Server::AllianceMemberUpdate{
      .allianceId = "a1",
      .membersUpdated = {
          {.playerId = "8", .memberLevel = AllianceMemberLevels::Member, .memberRank = 5}}});
  Press("request/refuse");
  EXPECT_TRUE(Shows(None));
  // Gives a request that should not be there the time to arrive before Take looks for it.
  Frames(5);
  EXPECT_FALSE(world.game.Take<Server::RemoveAllianceMember>());
  EXPECT_TRUE(MemberOf("8"));
}

TEST_F(AllianceJourneysTest, ARecruiterGivesRolesAndRanksAndExpels) {
  using enum AllianceMemberLevels;
  OpenPage(s_menu_alliance_members);
  Choose("4");  // a plain member
  Press("chosen_member/roles");
  PickRole(HarvestMaster);
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Press("ok");
  EXPECT_TRUE(Until([] { return MemberOf("4")->MemberLevel == HarvestMaster; }));

  Press("chosen_member/change_rank");
  ASSERT_TRUE(Shows(s_dialog_alliance_assign_rank));
  const auto ranks = The<DynamicListView<AllianceRankView>>("ranks").Views();
  ASSERT_EQ(ranks.size(), 5u);
  Frames(10, 0.05);
  Tap(ranks[1].Object());
  // Rows count from 0 and ranks from 1: ranks[1] selects rank 2, and ranks[2] below gives rank 3.
  EXPECT_EQ(The<AllianceRankAssignDialog>("give_rank").CurrentRankSelection, 2);
  EXPECT_FALSE(Usable("give_rank/give")) << "his own, at which he can only look";
  Tap(ranks[2].Object());
  Press("give_rank/give");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Press("ok");
  EXPECT_TRUE(Until([] { return MemberOf("4")->MemberRank == 3; }));
  EXPECT_TRUE(Shows(None));

  // While he thinks about it, the page shows somebody else.
  Press("chosen_member/expel");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  // The question was asked about player 4, so he must go, although player 3 is the chosen one when
  // it is answered.
  The<AllianceMembersListView>("members").Chosen = MemberOf("3");
  Press("ok");
  EXPECT_TRUE(Until([] { return !MemberOf("4"); }));
  EXPECT_TRUE(MemberOf("3"));
}

}  // namespace
