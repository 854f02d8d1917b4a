// What players see of single squads, by touches.
#include "enums/SquadStates.h"
#include "enums/StoreItems.h"
#include "model/squads/SquadState.h"
#include "session/SessionTest.h"
#include "views/squads/AscensionWarningDialog.h"
#include "views/squads/SquadOverviewDialog.h"
#include "views/squads/UnitRenameDialog.h"

namespace {

using enum SquadStates;

class SquadDialogsTest : public SessionTest {
 protected:
  void Enter() {
    Start();
    ASSERT_TRUE(EntersGame());
  }
  // Waits until the page is on top, so a test can use its views right after the call.
  void Open(Page page, const GuiPageParameters& parameters) {
    DialogSystem::ShowPage({page, parameters});
    ASSERT_TRUE(Until([=] { return IsOpen(page); }));
  }
  static bool IsOpen(Page page) { return DialogSystem::CurrentlyOpenPage() == page; }
  // Looks the squad up on each call, so the waits below see its present state and not an object
  // kept from earlier.
  static Ref<Squad> Get(const std::string& id) { return SquadState::Instance->Squads[id]; }
};

TEST_F(SquadDialogsTest, ASquadIsCalledBackAndTheDialogClosesAtItsReturn) {
  Enter();
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{42, 25}});
  // The order is answered later, and the squad has to be on its way before it can be called back.
  ASSERT_TRUE(Until([] { return Get("s1")->State == Deploying; }));
  Squad::ShowSquadOverview(Get("s1"));
  TapOnceThere("cancel");
  // Cancelling asks first. The question covers the overview, which comes back on top once it is
  // answered, still with the same squad.
  ASSERT_TRUE(Until([] { return IsOpen(Page::s_dialog_confirmation); }));
  TapOnceThere("question/ok");
  ASSERT_TRUE(Until([] { return Get("s1")->State == Returning; }));
  ASSERT_TRUE(Until([] { return IsOpen(Page::s_dialog_squad_overview); }));
  EXPECT_EQ(The<SquadOverviewDialog>("overview").squadView->Item(), Get("s1"));
  TapOnceThere("return");
  // The test does not close the overview itself. It has to be gone by the time the squad is home,
  // and the state below confirms that.
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(Get("s1")->State, Idle);
}

TEST_F(SquadDialogsTest, ASquadThatIsNoLongerLookedAtClosesNothing) {
  Enter();
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{42, 25}});
  ASSERT_TRUE(Until([] { return Get("s1")->State == Deploying; }));
  Squad::ShowSquadOverview(Get("s1"));
  TapOnceThere("cancel");
  ASSERT_TRUE(Until([] { return IsOpen(Page::s_dialog_confirmation); }));
  DialogSystem::CloseAllPages();  // also the one that is covered
  // Any page would do here. It has nothing to do with the squad, so the squad's return must leave
  // it open.
  Open(Page::s_dialog_unit_rename, UnitRenameDialogParameters{});
  // With the overview closed there is no button to tap, so both orders go to the server directly.
  GameServer4X::Send(Server::SquadCancelAction{.squadId = "s1"});
  ASSERT_TRUE(Until([] { return Get("s1")->State == Returning; }));
  GameServer4X::Send(Server::SquadQuickReturn{.squadId = "s1"});
  ASSERT_TRUE(Until([] { return Get("s1")->State == Idle; }));
  // The check is that nothing happens, so these frames give a forgotten listener the time to close
  // the page before it is looked at.
  Frames(10, 0.05);
  EXPECT_TRUE(IsOpen(Page::s_dialog_unit_rename));
}

TEST_F(SquadDialogsTest, TheServerTellsOfOtherPlayersSquads) {
  Enter();
  // The squad is left empty and just its id is given, so the dialog opens without an item and has
  // to get it from the server.
  Open(Page::s_dialog_squad_overview, SquadOverviewDialogParameters{{}, "m1"});
  SquadView& view = *The<SquadOverviewDialog>("overview").squadView;
  EXPECT_TRUE(Until([&] { return bool(view.Item()); }));
  EXPECT_TRUE(view.TimesToDestinationValid);
  EXPECT_FALSE(view.IsOwnSquad || view.CanCancel);
  EXPECT_EQ(view.CurrentTroops, 530);
  // One that is not known any more.
  Open(Page::s_dialog_squad_overview, SquadOverviewDialogParameters{{}, "gone"});
  // The player gets a message instead. PageIsOpen looks further than the top page, so the overview
  // must not be waiting under the message either.
  EXPECT_TRUE(Until([] { return IsOpen(Page::s_dialog_general_info); }));
  EXPECT_FALSE(DialogSystem::PageIsOpen(Page::s_dialog_squad_overview));
}

TEST_F(SquadDialogsTest, TheDialogClosesWhenAnEnemyIsCalledBack) {
  Enter();
  Open(Page::s_dialog_squad_overview, SquadOverviewDialogParameters{{}, "m1"});
  const SquadView& view = *The<SquadOverviewDialog>("overview").squadView;
  ASSERT_TRUE(Until([&] { return bool(view.Item()); }));
  // A movement with nothing but an id says that this squad is called back. It is sent for another
  // squad first, to show that the dialog compares ids.
  world.game.Tell(Server::SquadMovements{.movements = {{.id = "m2"}}});
  Frames(10, 0.05);
  EXPECT_TRUE(IsOpen(Page::s_dialog_squad_overview)) << "that was another one";
  world.game.Tell(Server::SquadMovements{.movements = {{.id = "m1"}}});
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));

  // It may be gone before the server has told of it.
  world.game.On<Server::RequestEnemySquadDetails>([](auto&, const auto&) {});
  // The handler above never answers, so the view gets no item. The dialog has to know its squad by
  // the id it was opened with.
  Open(Page::s_dialog_squad_overview, SquadOverviewDialogParameters{{}, "m3"});
  world.game.Tell(Server::SquadMovements{.movements = {{.id = "m3"}}});
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

TEST_F(SquadDialogsTest, ANewNameIsTold) {
  Enter();
  std::string heard;
  // Builds new parameters for each opening. The callback writes to a local variable, so the dialog
  // has to be closed before the test ends.
  const auto opened = [&] {
    return UnitRenameDialogParameters{"Hearthguard",
                                      {kNoOwner, [&](const std::string& name) { heard = name; }}};
  };
  Open(Page::s_dialog_unit_rename, opened());
  // Confirming an unchanged name closes the dialog but does not pass the name on, so "heard" stays
  // empty.
  TapOnceThere("rename/ok");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(heard, "") << "it is the same";
  Open(Page::s_dialog_unit_rename, opened());
  TapOnceThere("rename/field");
  // The field already holds the old name and the letter is added at its end: "Hearthguard" and "s"
  // give "Hearthguards".
  Type("s");
  TapOnceThere("rename/ok");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(heard, "Hearthguards");
}

TEST_F(SquadDialogsTest, WhoIsWarnedMayAttackAllTheSame) {
  Enter();
  bool attacks = false;
  Open(Page::s_dialog_ascension_warning,
       AscensionWarningDialogParameters{.attackMinAllianceLevel = 3,
                                        .confirmAction = {kNoOwner, [&] { attacks = true; }}});
  TapOnceThere("warning/ok");
  // There is no further wait here: the action must have run and the dialog must be closed when the
  // tap returns.
  EXPECT_TRUE(attacks && DialogSystem::Empty());
}

}  // namespace
