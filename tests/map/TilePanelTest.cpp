// The panel of the chosen tile, and what it leads to, when things go otherwise than planned.
#include "MapTest.h"
#include "enums/Teleports.h"
#include "map/bases/ScoutingDialog.h"
#include "map/bases/TeleportDialog.h"
#include "map/tile/TileInfo.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/map/MapData.h"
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
  EXPECT_TRUE(dialog->Loading);
  EXPECT_TRUE(tell(44, Teleports::AdvancedTeleport));
}

}  // namespace
