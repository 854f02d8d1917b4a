/*
 * Checks what an alliance's view offers to the player, and what follows when he uses it. The
 * fixture pushes alliance records and the player's own role, and the view recomputes its flags
 * from both without being given its item again. Joining and leaving go through a confirmation
 * dialog, whose okAction sends the request; TakeQuestion lifts that action out so that a test can
 * run it later. Answers arrive some frames afterwards, which is why many checks wait with Until.
 */
#include "views/alliance/AllianceView.h"

#include "enums/AllianceMemberLevels.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/StateTest.h"
#include "model/alliance/AllianceState.h"
#include "protocol/AllianceTrade.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"

namespace {

using enum AllianceMemberLevels;
using enum AllianceRecruitStatuses;

class AllianceViewTest : public StateTest {
 protected:
  void Push(Server::Alliance record) {
    server.Push(Server::AllianceInfo{.alliance = std::move(record)});
  }
  /// Of "a1", where the player is a member at first.
  void BeIn(std::optional<AllianceMemberLevels> role) {
    // Membership stands in two places, the alliance's member list and the player's record, and
    // both have to agree. Removing him first means that no earlier role is left over when he is
    // added again.
    server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
    if (role) {
      server.Push(Server::AllianceMemberUpdate{
          .allianceId = "a1", .membersUpdated = {{.playerId = "1", .memberLevel = *role}}});
    }
    PushMe([&](Server::Player& me) {
      me.allianceId = role ? "a1" : "";
      me.lastAllianceJoinTime = 0;
    });
  }
  // Has a single member, its leader, so a maxMembers of 1 makes it full and 2 leaves one place.
  static Server::Alliance Other(AllianceRecruitStatuses status, float maxMembers) {
    return {.allianceId = "x",
            .allianceName = "Reed",
            .members = {{.playerId = "5", .memberLevel = Leader}},
            .recruitStatus = status,
            .stats = {{.type = Stats::MaxMembers, .value = maxMembers}}};
  }
  // Makes a new view on each call, so two alliances can be shown side by side.
  AllianceView& Show(const std::string& id) {
    AllianceView& view = SceneObject::New("alliance").Add<AllianceView>();
    view.SetItem(AllianceState::GetAlliance(id, false));
    return view;
  }
  // Needs an open page. The parameters are copied out and all pages closed, so the action can be
  // run after its dialog has gone.
  static ConfirmationDialogParameters TakeQuestion() {
    const GuiPageData page = DialogSystem::GetAllPageDatas().back();
    const auto* question = page.parameters.As<ConfirmationDialogParameters>();
    EXPECT_TRUE(question);
    DialogSystem::CloseAllPages(true);
    return question ? *question : ConfirmationDialogParameters();
  }
};

TEST_F(AllianceViewTest, OffersWhatThePlayerCanDo) {
  Push(Other(Open, 2));
  AllianceView& view = Show("x");
  struct Case {
    std::optional<AllianceMemberLevels> role;  // in his own alliance
    AllianceRecruitStatuses status;
    float maxMembers;
    std::string can;
  };
  // An empty role means no alliance. A full alliance can't be joined, as the fourth case shows,
  // but a leader can still ask it to merge, as the sixth does; a plain member is offered nothing.
  for (const Case& c : {Case{{}, Open, 2, "join"}, Case{{}, ByRequest, 2, "ask"},
                        Case{{}, Closed, 2, ""}, Case{{}, Open, 1, ""}, Case{Member, Open, 2, ""},
                        Case{Leader, Open, 1, "merge"}, Case{Leader, Closed, 2, ""}}) {
    BeIn(c.role);
    // The view was made before the loop and has to follow both pushes by itself.
    Push(Other(c.status, c.maxMembers));
    std::string can = view.PlayerCanInstantJoin ? "join" : "";
    if (view.PlayerCanRequestToJoin) can += "ask";
    if (view.PlayerCanRequestToMerge) can += "merge";
    EXPECT_EQ(can, c.can) << EnumName(c.status) << c.maxMembers;
    // Asking and merging are requests, joining an open alliance at once is not.
    EXPECT_EQ(view.CanRequest, c.can == "ask" || c.can == "merge");
    EXPECT_FALSE(view.PlayerCanLeaveAlliance);
  }
}

TEST_F(AllianceViewTest, FollowsTheFoundingOfTheOwnAllianceAndTheNameOfWhoHoldsIt) {
  BeIn({});
  Server::Alliance held = Other(Open, 9);
  held.subjugator = Server::Subjugator{.subjugatorId = "a2"};
  Push(held);
  const AllianceView& view = Show("x");
  EXPECT_TRUE(view.PlayerCanInstantJoin);
  // The record holds just the id of the subjugator, so the name comes only once "a2" has been
  // fetched.
  EXPECT_TRUE(Until([&] { return *view.SubjugatorName == "Mirefolk"; }));
  // No update of the player's record is pushed here: the result alone has to end the offer to
  // join.
  server.Push(Server::CreateAllianceResult{
      .alliance = Server::Alliance{.allianceId = "new",
                                   .allianceName = "New",
                                   .members = {{.playerId = "1", .memberLevel = Leader}}}});
  EXPECT_FALSE(view.PlayerCanInstantJoin);
}

TEST_F(AllianceViewTest, WhoHasARankComesBeforeWhoHasNone) {
  // The copy is made before the rank is added, so "y" has no Rank entry at all, rather than a rank
  // of 0.
  Server::Alliance fifth = Other(Open, 2), unranked = fifth;
  fifth.stats.push_back({.type = Stats::Rank, .value = 5});
  unranked.allianceId = "y";
  Push(fifth);
  Push(unranked);
  // Negative means that it comes first. Both directions are checked, since a sort needs them to
  // agree.
  EXPECT_LT(Show("x").CompareTo(&Show("y")), 0);
  EXPECT_GT(Show("y").CompareTo(&Show("x")), 0);
}

TEST_F(AllianceViewTest, AReusedViewKeepsNothingOfTheLastAlliance) {
  BeIn({});
  Server::Alliance full = Other(Open, 9);
  full.labels = {{.type = LabelTypes::Description, .id = Strings::BUTTON_OK}};
  Push(full);
  AllianceView& view = Show("x");
  EXPECT_TRUE(view.PlayerCanInstantJoin);
  EXPECT_EQ(*view.Leader, "");
  EXPECT_TRUE(Until([&] { return *view.Leader == "Corvane"; }));  // he was asked for
  EXPECT_NE(*view.Labels[LabelTypes::Description], "");

  // Has neither labels, members nor stats, so whatever is still shown would be left from "x".
  // Without a MaxMembers entry it counts as full, which rules out joining although it is open.
  Push({.allianceId = "y", .allianceName = "Bare", .recruitStatus = Open});
  view.SetItem(AllianceState::GetAlliance("y", false));
  EXPECT_EQ(*view.Labels[LabelTypes::Description], "");
  EXPECT_TRUE(view.IsAllianceFull);
  EXPECT_FALSE(view.PlayerCanInstantJoin);
  // With no item both calls below must do nothing, not even open a dialog.
  view.SetItem({});
  EXPECT_EQ(*view.Name, "");
  view.OpenJoinDialog();
  view.LeaveAlliance();
  EXPECT_TRUE(DialogSystem::Empty());
}

// Lists give their views other items while a question is open, or take them away.
TEST_F(AllianceViewTest, WhatThePlayerConfirmsIsAboutTheAllianceInQuestion) {
  Push(Other(Open, 9));
  AllianceView& view = Show("a1");
  view.LeaveAlliance();
  const ConfirmationDialogParameters leaving = TakeQuestion();
  // The view shows "x" before the answer is given, yet the request has to name "a1", the alliance
  // he was asked about.
  view.SetItem(AllianceState::GetAlliance("x", false));
  leaving.okAction();
  EXPECT_EQ(server.Next<Server::LeaveAlliance>().allianceId, "a1");
  // He has to be out of "a1" before joining another can be offered.
  EXPECT_TRUE(Until([] { return !AllianceState::me; }));

  PushMe([](Server::Player& me) {
    me.allianceId = "";
    me.lastAllianceJoinTime = 0;
  });
  view.OpenJoinDialog();
  const ConfirmationDialogParameters joining = TakeQuestion();
  // The frame lets the destruction take effect, so the action has to work without its view.
  view.Object().Destroy();
  Frames(1);
  joining.okAction();
  const auto request = server.Next<Server::RequestJoinAlliance>();
  EXPECT_EQ(request.allianceId, "x");
  EXPECT_TRUE(request.instantJoin);
}

TEST_F(AllianceViewTest, WhatTheServerRefusesIsSaid) {
  Push(Other(Open, 9));
  AllianceView& view = Show("a1");
  // The refusal arrives later, so this waits for a page. ASSERT_TRUE leaves just this lambda when
  // none comes, which keeps back() from being called on an empty list.
  const auto expectMessage = [this](const char* what) {
    ASSERT_TRUE(Until([] { return !DialogSystem::Empty(); })) << what;
    EXPECT_EQ(DialogSystem::GetAllPageDatas().back().identifier,
              GuiPageIdentifier::s_dialog_general_info);
    DialogSystem::CloseAllPages(true);
  };
  // Has to be set before the action runs, as that sends the request.
  world.game.Refuse<Server::LeaveAlliance>();
  view.LeaveAlliance();
  TakeQuestion().okAction();
  expectMessage("to leave");

  BeIn({});
  view.SetItem(AllianceState::GetAlliance("x", false));
  world.game.Refuse<Server::RequestJoinAlliance>();
  view.OpenJoinDialog();
  TakeQuestion().okAction();
  expectMessage("to join");
  world.game.Refuse<Server::AcceptInviteToAlliance>();
  // Accepting an invitation asks no question, so there is none to take.
  view.AcceptInviteToJoin();
  expectMessage("to come as invited");
}

TEST_F(AllianceViewTest, ALeaderAsksOnceToMergeAndCanTakeItBack) {
  BeIn(Leader);
  // Show doesn't wait for the record, so it has to be here, with its name, beforehand.
  EXPECT_TRUE(Until([] { return AllianceState::GetAlliance("a2", true)->AllianceName != ""; }));
  AllianceView& view = Show("a2");
  // Holding back the answer shows that the offer to merge ends with the sending, which prevents a
  // second request.
  world.game.Hold<Server::RequestJoinAlliance>();
  view.OpenJoinDialog();
  TakeQuestion().okAction();
  EXPECT_FALSE(view.PlayerCanRequestToMerge);
  world.game.Release();
  EXPECT_TRUE(Until([&] { return *view.PlayerHasRequestedToMerge; }));
  EXPECT_FALSE(view.CanRequest);
  view.CancelRequest();
  EXPECT_TRUE(Until([&] { return *view.PlayerCanRequestToMerge; }));

  // He can't leave his members behind.
  view.SetItem(AllianceState::GetAlliance("a1", false));
  // With player "2" in the alliance the leader is no longer alone, so he gets a notice in place of
  // the question.
  server.Push(Server::AllianceMemberUpdate{
      .allianceId = "a1", .membersUpdated = {{.playerId = "2", .memberLevel = Member}}});
  view.LeaveAlliance();
  EXPECT_EQ(DialogSystem::GetAllPageDatas().back().identifier,
            GuiPageIdentifier::s_dialog_general_info);
}

TEST_F(AllianceViewTest, AnInvitationNamesWhoSentItAndIsDeclinedWithoutAQuestion) {
  BeIn({});
  Server::Alliance record = Other(Closed, 9);
  record.requests = {{.playerId = "1", .invitation = true, .invitedById = "2"}};
  // The inviter's name is loaded first, so that it can be checked below without waiting.
  PlayerState::GetPlayer("2", true);
  EXPECT_TRUE(Until([] { return PlayerState::GetPlayer("2", true)->Name() != ""; }));
  Push(record);
  AllianceView& view = Show("x");
  EXPECT_TRUE(view.PlayerHasBeenInvitedToJoin);
  EXPECT_EQ(*view.PlayerInviterName, "Maerwyn");
  // For an invited player this declines: the same message as for leaving goes out, but names "x",
  // where he isn't a member.
  view.LeaveAlliance();
  EXPECT_TRUE(DialogSystem::Empty());
  EXPECT_EQ(server.Next<Server::LeaveAlliance>().allianceId, "x");
}

}  // namespace
