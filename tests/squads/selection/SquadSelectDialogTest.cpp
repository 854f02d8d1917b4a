// How squads are sent out, by touches.
#include "squads/selection/SquadSelectDialog.h"

#include "enums/CityTiles.h"
#include "enums/SquadStates.h"
#include "enums/Tasks.h"
#include "model/GivenOnceTest.h"
#include "model/arena/ArenaState.h"
#include "model/battles/BattleLogState.h"
#include "model/map/MapData.h"
#include "model/map/MapFacts.h"
#include "model/squads/SquadState.h"
#include "session/SessionTest.h"
#include "ui/lists/DropDownBox.h"
#include "world/game/Land.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::SizeIs;

// Runs a whole session against the local world. A test opens the dialog for a tile or a task,
// touches squads and buttons by name, and then reads the dialog, the squads and the pages that are
// open.
class SquadSelectDialogTest : public SessionTest {
 protected:
  // The dialog has to be open before its views are renamed after their squads; from then on "s1"
  // or "s2/about" can be tapped. Only squads that are listed at that moment get such a name.
  void Open(const SquadSelectDialogParameters& parameters) {
    DialogSystem::ShowPage({Page::s_dialog_squad_selection, parameters});
    ASSERT_TRUE(Until([this] { return IsOpen(); }));
    Frames(20, 0.05);
    for (SquadView& view : dialog().squads->Views()) view.Object().name = view.Item()->SquadId;
  }
  // The dialog takes the tile itself and not its place, so the map view has to be requested and
  // the tile has to have arrived before.
  void OpenFor(int x, int y) {
    Start();
    ASSERT_TRUE(EntersGame());
    MapData::RequestCurrentMapView(x, y);
    ASSERT_TRUE(Until([=] { return bool(MapData::MainTileContainer().GetTile(x, y)); }));
    Open({.TaskType = Tasks::Attack, .TileData = MapData::MainTileContainer().GetTile(x, y)});
  }
  // False also while another page lies over the dialog, not just after it was closed.
  static bool IsOpen() {
    return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_squad_selection;
  }
  SquadSelectDialog& dialog() { return *Scenes::FindFirst<SquadSelectDialog>(); }
  static Squad& Get(const std::string& id) { return *SquadState::Instance->Squads[id]; }
};

TEST_F(SquadSelectDialogTest, ChosenSquadsMarchAndShowAsChosenNextTime) {
  OpenFor(44, 25);
  EXPECT_EQ(dialog().Distance, 4);
  EXPECT_FALSE(dialog().CanAttack);
  // The times come later than the dialog, so they are waited for.
  EXPECT_TRUE(Until([this] { return *The<SquadView>("s1").TimesToDestinationValid; }));
  EXPECT_EQ(*The<SquadView>("s1").Destination, (Vector2{44, 25}));
  TapOnceThere("s1");
  TapOnceThere("s2");
  EXPECT_THAT(dialog().SelectedSquads.Value(), SizeIs(2));
  TapOnceThere("s2");
  EXPECT_THAT(dialog().SelectedSquads.Value(), SizeIs(1));
  TapOnceThere("s2/about");
  EXPECT_TRUE(Until([] { return !IsOpen(); }));
  // The squads are sent anew while the dialog is covered. The choice has to come back as the squad
  // that the SquadState has then, and without s2, which was tapped twice.
  SquadState::Instance->RequestSquadState();  // all of them are sent anew
  EXPECT_TRUE(Until([] { return SquadState::Instance->IsUpToDate(); }));
  TapOnceThere("overview/close");
  EXPECT_TRUE(Until([] { return IsOpen(); }));
  EXPECT_THAT(dialog().SelectedSquads.Value(), ElementsAre(SquadState::Instance->Squads["s1"]))
      << "it only stood behind another";
  EXPECT_EQ(*The<Text>("siege/value").text, Format("{0:N0}", *dialog().TotalSiegeDamage))
      << "free land has no walls";
  TapOnceThere("attack");
  EXPECT_TRUE(Until([] { return !IsOpen(); }));
  EXPECT_TRUE(
      Until([] { return Get("s1").CurrentTask && Get("s1").State == SquadStates::Deploying; }));
  EXPECT_EQ(Get("s2").State, SquadStates::Idle);

  // The same tile again, with s1 on its way: it still shows as chosen, but cannot be sent a second
  // time. Closing the pages takes the mark from it.
  Open({.TaskType = Tasks::Attack, .TileData = MapData::MainTileContainer().GetTile(44, 25)});
  EXPECT_THAT(dialog().SelectedSquads.Value(), SizeIs(1));
  EXPECT_FALSE(dialog().CanSendSquad);
  DialogSystem::CloseAllPages();
  EXPECT_TRUE(Until([] { return !Get("s1").SelectedForAttack; }));
}

TEST_F(SquadSelectDialogTest, TheSiegeIsWeighedAgainstWallsOnly) {
  OpenFor(42, 15);
  struct Case {
    const char* what;
    int x, y;
    bool hasWalls;
  };
  // All four tiles have to lie in the map view that was requested for the first, since no other is
  // asked for here.
  for (const Case& c : {Case{"a horde", 42, 15, false}, Case{"a city", 44, 19, true},
                        Case{"somebody's land", 43, 19, true}, Case{"free land", 43, 15, false}}) {
    DialogSystem::CloseAllPages();
    Open({.TaskType = Tasks::Attack, .TileData = MapData::MainTileContainer().GetTile(c.x, c.y)});
    EXPECT_EQ(dialog().HasToBesiege, c.hasWalls) << c.what;
  }
}

TEST_F(SquadSelectDialogTest, ThePageTellsHowManyGoAlsoFromBasesThatItDoesntShow) {
  OpenFor(44, 25);
  EXPECT_FALSE(Named("going").ActiveInHierarchy());
  TapOnceThere("s1");
  DropDownBox& bases = *dialog().bases;
  // Takes whichever of the first two entries is not selected. The callback is called by hand, as a
  // touch on the list would do it, and then the squads of the other base are listed.
  bases.SelectEntry(bases.SelectedIndex() == 0 ? 1 : 0);
  bases.CallSelectedEntryCallback();
  EXPECT_THAT(dialog().squads->Items(), Not(Contains(SquadState::Instance->Squads["s1"])));
  // s1 is out of the list but still chosen, so it counts for the button and for the text.
  EXPECT_TRUE(dialog().CanAttack);
  EXPECT_EQ(*TextOf("going")->text, "Squads that go: 1");
}

TEST_F(SquadSelectDialogTest, WhoIsRefusedMayTryAgain) {
  OpenFor(44, 25);
  TapOnceThere("s1");
  TapOnceThere("s2");
  // Both squads are refused. Two pages are open afterwards, the selection and one message; a
  // message for each squad would make three.
  world.game.Refuse<Server::AttackMoveSquad>();
  TapOnceThere("attack");
  EXPECT_TRUE(dialog().RequestingData);
  EXPECT_TRUE(Until([this] { return !dialog().RequestingData; }));
  for (const char* id : {"s1", "s2"}) {
    EXPECT_TRUE(Until([&] { return Get(id).State == SquadStates::Idle; })) << id;
  }
  EXPECT_TRUE(Shows(Page::s_dialog_general_info));
  EXPECT_EQ(DialogSystem::PageCount(), 2) << "both were refused, and it is told once";
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([] { return IsOpen(); }));
  // The choice has outlasted the refusal, so the attack can be tried again without new taps.
  EXPECT_TRUE(dialog().CanAttack);
}

TEST_F(SquadSelectDialogTest, AnswersDontTouchTheNextTile) {
  OpenFor(44, 25);
  // Sends a squad and opens the dialog for another tile before the answer is awaited. That tile is
  // made by hand, so nothing has to be loaded from the map first.
  const auto sendAndGoOn = [this](const std::string& squad, int nextX) {
    TapOnceThere(squad);
    TapOnceThere("attack");
    ASSERT_TRUE(dialog().RequestingData);
    DialogSystem::CloseAllPages();
    Open({.TaskType = Tasks::Attack, .TileData = New<Tile>(nextX, 25, nullptr)});
  };
  // The attack succeeds, which would close the dialog if it were still the one for the first tile.
  sendAndGoOn("s1", 46);
  EXPECT_TRUE(Until([] { return bool(Get("s1").CurrentTask); }));
  EXPECT_TRUE(IsOpen());
  world.game.Refuse<Server::AttackMoveSquad>();
  // This time the answer is a refusal. The new dialog must neither choose s2 again nor wait for an
  // answer that is not its own.
  sendAndGoOn("s2", 47);
  EXPECT_TRUE(Until([] { return Get("s2").State == SquadStates::Idle; }));
  EXPECT_THAT(dialog().SelectedSquads.Value(), SizeIs(0));
  EXPECT_FALSE(dialog().RequestingData);
}

TEST_F(SquadSelectDialogTest, WhoeverIsGoneIsNotAttacked) {
  OpenFor(42, 15);
  TapOnceThere("s1");
  // The horde disappears from the land and the players are told, while s1 is already chosen. One
  // page is left: the message has taken the place of the selection.
  world.game.After({}, [this] {
    world.Shared<Land>().Clear({42, 15});
    world.Shared<Land>().Tell({{42, 15}});
  });
  EXPECT_TRUE(Shows(Page::s_dialog_general_info));
  EXPECT_EQ(DialogSystem::PageCount(), 1);
}

TEST_F(SquadSelectDialogTest, SquadsAreShownAtFirstThoughAnEmptyArkIsNearer) {
  OpenFor(36, 21);
  // Both squads have to be listed right after opening, with no base picked by hand.
  EXPECT_THAT(dialog().squads->Items(), SizeIs(2));
}

TEST_F(SquadSelectDialogTest, WhoSendsNobodyIsBackAtTheTile) {
  WritePage("s_menu_main_map");
  OpenFor(44, 25);
  MapViewPageParameters seen;
  // Set instead of added to, so the wish to move the map is only written down here. Closing
  // without an attack has to ask for the tile of the dialog, in focus and selected.
  MapFacts::MoveView = {kNoOwner, [&](const MapViewPageParameters& view) { seen = view; }};
  MenuSystem::MoveToPage({Page::s_menu_main_map});
  ASSERT_TRUE(Reaches(Page::s_menu_main_map));
  TapOnceThere("selection/close");
  EXPECT_TRUE(Until([] { return !IsOpen(); }));
  EXPECT_EQ(seen, (MapViewPageParameters{.DesiredFocusPoint = {44, 25}, .SelectTile = true}));
}

TEST_F(SquadSelectDialogTest, OneSquadIsCopiedIntoTheArena) {
  Start();
  ASSERT_TRUE(EntersGame());
  ArenaState::Instance->SquadId = "arena";
  Open({.TaskType = Tasks::Arena});
  EXPECT_TRUE(Named("target/bases").ActiveInHierarchy()) << "those of any base";
  TapOnceThere("s1");
  // The arena takes one squad. The tap on s2 changes nothing, so s1 remains the only one chosen.
  EXPECT_TRUE(dialog().SelectedSquadsMaxedOut);
  TapOnceThere("s2");
  EXPECT_THAT(dialog().SelectedSquads.Value(), SizeIs(1));
  TapOnceThere("attack");
  EXPECT_TRUE(Until([] { return !IsOpen(); }));
  // m2 leads s1 and is now in the arena squad too. s1 itself goes nowhere, so it must not stay
  // marked for an attack.
  EXPECT_TRUE(Get("arena").ContainsCard("m2"));
  EXPECT_FALSE(Get("s1").SelectedForAttack);
}

TEST_F(SquadSelectDialogTest, ANestIsFoughtAtOnceAndTheBattleShows) {
  WritePage("s_menu_battle_anamatic");
  Start();
  ASSERT_TRUE(EntersGame());
  Open({.TaskType = Tasks::BattleMonsterNest, .CityTile = CityTiles(7)});
  EXPECT_FALSE(dialog().HasBases);
  bool isTold = false;
  // Has to listen before the attack, as the news of the battle comes along with its answer.
  BattleLogState::_onUpdateBattleLogState += {kNoOwner, [&](const auto&) { isTold = true; }};
  TapOnceThere("s1");
  TapOnceThere("attack");
  EXPECT_TRUE(Reaches(Page::s_menu_battle_anamatic));
  EXPECT_TRUE(DialogSystem::Empty());
  EXPECT_TRUE(isTold);
}

/// The first fight costs half of the squad, the second one the rest.
TEST_F(GivenOnceTest, ANestIsFoughtOnce) {
  GiveTwice<Server::BattleMonsterNestSquad>([this] {
    Open({GuiPageIdentifier::s_dialog_squad_selection,
          SquadSelectDialogParameters{.TaskType = Tasks::BattleMonsterNest,
                                      .CityTile = CityTiles::Plot62}});
    // This fixture has no Open that names the views, so they are named here before they are
    // pressed.
    for (SquadView& view : Scenes::FindFirst<SquadSelectDialog>()->squads->Views()) {
      view.Object().name = view.Item()->SquadId;
    }
    PressIfLet("s1");
    PressIfLet("attack");
  });
}

}  // namespace
