// The panel of the chosen tile, and what it leads to, when things go otherwise than planned.
#include "MapTest.h"
#include "enums/Resources.h"
#include "enums/Teleports.h"
#include "map/bases/ScoutingDialog.h"
#include "map/bases/TeleportDialog.h"
#include "map/tile/TileInfo.h"
#include "map/tile/TileSquadView.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/map/MapData.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "protocol/Teleports.h"

namespace {

using enum GuiPageIdentifier;

class TilePanelTest : public MapTest {
 protected:
  TilePanelTest() : MapTest(true) { OpenMap(); }

  static Ref<Tile> CopyOf(int x, int y) {
    return New<Tile>(*MapData::MainTileContainer().GetTile(x, y));
  }
  bool Shows(GuiPageIdentifier dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  bool PanelIsOpen(bool open) {
    return Until([=] { return OverlaySystem::IsOpen(s_overlay_map_tile_info) == open; });
  }
  static std::string Title() {
    return Scenes::FindAll<TileInfo>(SceneObject::Inactive::Skipped).front()->LevelTypeDesc;
  }
};

TEST_F(TilePanelTest, ItFollowsTheChoiceAndEndsWithIt) {
  TapCell(40, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  EXPECT_EQ(Title(), "Lvl 4 City");
  EXPECT_TRUE(Until([] { return !Map().mapCamera->IsMoving(); }));
  TapCell(41, 25);
  EXPECT_TRUE(Until([] { return Title() != "Lvl 4 City"; }));
  Frames(5);
  EXPECT_TRUE(PanelIsOpen(true)) << "another choice is no end";
  EXPECT_TRUE(Until([] { return !Map().mapCamera->IsMoving(); }));

  finger.Down({500, 400});
  for (float x : {450, 350, 250, 150}) {
    finger.Move({x, 400});
    Frames(1);
  }
  finger.Up();
  EXPECT_TRUE(PanelIsOpen(false)) << "the player looks elsewhere";
  EXPECT_FALSE(Map().selection->Selected());
}

TEST_F(TilePanelTest, AQuestionIsAboutTheTileThatItWasAskedAbout) {
  TapCell(42, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  Press("panel/more");
  Press("panel/release");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  Map().selection->SelectTile(38, 25);
  EXPECT_TRUE(Until([] { return Map().selection->Selected()->X == 38; }));
  Press("ok");
  EXPECT_EQ(server.Next<Server::InitiateReleaseLand>().location->x, 42);
}

TEST_F(TilePanelTest, AnArkThatLeavesClosesNoOtherPanel) {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {36, 20}, .SnapTo = true});
  ASSERT_TRUE(Until([this] { return IsComplete(); }));
  TapCell(36, 20);
  ASSERT_TRUE(PanelIsOpen(true));
  world.game.Hold<Server::RequestDeployArk>();
  Press("panel/home");
  Map().selection->SelectTile(38, 25);
  EXPECT_TRUE(Until([] { return Map().selection->Selected()->X == 38; }));
  world.game.Release();
  EXPECT_TRUE(Until([] { return BaseState::Instance->GetBase("b4")->IsWorking(); }));
  Frames(5);
  EXPECT_TRUE(PanelIsOpen(true));
}

TEST_F(TilePanelTest, TheSquadsOfAnArkTakeThePlaceOfItsDialog) {
  DialogSystem::ShowPage(
      {s_dialog_ark_info, ArkInfoDialogParameters{BaseState::Instance->GetBase("b4")}});
  ASSERT_TRUE(Shows(s_dialog_ark_info));
  Press("ark_info/aboard");
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_card_inventory_page; }));
  EXPECT_TRUE(Shows(None));
}

TEST_F(TilePanelTest, GoldForScoutsIsPaidForWhatTheyFind) {
  DialogSystem::ShowPage({s_dialog_scouting, ScoutingDialogParameters{CopyOf(47, 30)}});
  ASSERT_TRUE(Shows(s_dialog_scouting));
  const int gold = PlayerState::StockOf(Resources::Gold);
  const int price =
      Scenes::FindAll<ScoutingDialog>(SceneObject::Inactive::Skipped).front()->PremiumCost->Amount;
  Press("now");
  Press("ok");
  ASSERT_TRUE(Shows(s_dialog_scouting_report));
  EXPECT_TRUE(Until([&] { return PlayerState::StockOf(Resources::Gold) == gold - price; }));
  EXPECT_TRUE(Until([] { return bool(Usable("found_base")); }));
}

TEST_F(TilePanelTest, WhoComesIsListedWithHisAllianceAndAskedForAgainAfterABreak) {
  DialogSystem::ShowPage(
      {s_dialog_tile_unit_details,
       TileUnitDetailsDialogParameters{.tabToSelect = ManoeuvreTypes::IncomingEnemyAttacks,
                                       .tile = IntVector2{47, 30}}});
  const auto isListed = [] {
    const auto rows = Scenes::FindAll<TileSquadView>(SceneObject::Inactive::Skipped);
    return rows.size() == 1 && *rows.front()->AllianceName == "Mirefolk";
  };
  EXPECT_TRUE(Until(isListed));

  const auto asked = std::make_shared<std::atomic<int>>(0);
  world.game.On<Server::RequestDetailedTileInfo>([this, asked](auto&, const auto&) {
    if (++*asked == 1) world.game.Cut();
  });
  EXPECT_TRUE(Until([&] {
    if (*asked == 0) MapData::onTilesChanged({47, 30});
    return *asked > 1;
  }));
}

TEST_F(TilePanelTest, ScoutsThatAreRefusedFindNothingAndGoOnce) {
  DialogSystem::ShowPage({s_dialog_scouting, ScoutingDialogParameters{CopyOf(47, 30)}});
  ASSERT_TRUE(Shows(s_dialog_scouting));
  world.game.Refuse<Server::RequestVirtualObjectiveRefresh>();
  Press("send");
  Press("ok");
  server.Next<Server::RequestVirtualObjectiveRefresh>();
  const auto dialog = Scenes::FindAll<ScoutingDialog>(SceneObject::Inactive::Skipped).front();
  EXPECT_TRUE(Until([&] { return !dialog->ScoutingInProgress; }));
  EXPECT_TRUE(Shows(s_dialog_scouting)) << "it can be tried again";

  world.game.Hold<Server::RequestVirtualObjectiveRefresh>();
  Press("send");
  Press("ok");
  EXPECT_TRUE(dialog->ScoutingInProgress);
  dialog->ScoutOrderSoft();
  EXPECT_TRUE(Shows(s_dialog_scouting)) << "there is nothing to ask";
}

TEST_F(TilePanelTest, AVerdictOnAnotherPlaceOrTeleportDoesNotCount) {
  world.game.Hold<Server::ValidateTeleportRequest>();
  DialogSystem::ShowPage({s_dialog_teleport, TeleportDialogParameters{CopyOf(44, 28)}});
  ASSERT_TRUE(Shows(s_dialog_teleport));
  const auto dialog = Scenes::FindAll<TeleportDialog>(SceneObject::Inactive::Skipped).front();
  const auto tell = [&](int x, Teleports type) {
    server.Push(Server::ValidateTeleportResponse{
        .toLocation = Server::Coord{x, 28}, .teleportType = type, .isValid = true});
    return *dialog->AllValid;
  };
  EXPECT_FALSE(tell(45, Teleports::AdvancedTeleport));
  EXPECT_FALSE(tell(44, Teleports::MonumentTeleport));
  EXPECT_TRUE(tell(44, Teleports::AdvancedTeleport));
}

}  // namespace
