// What the map and its dialogs show when the player comes back from another page or dialog.
#include "MapTest.h"
#include "enums/Teleports.h"
#include "map/bases/MapBaseListDialog.h"
#include "map/bases/ScoutingDialog.h"
#include "map/tile/TileUnitDetailsDialog.h"
#include "model/map/MapData.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "protocol/Map.h"

namespace {

using enum GuiPageIdentifier;

// The pages and dialogs keep the parameters they were opened with, so coming back could apply them
// again; the tests change something first and then check that the change has survived.
class ComingBackTest : public MapTest {
 protected:
  ComingBackTest() : MapTest(true) {}
  bool Shows(GuiPageIdentifier dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  template <class Dialog>
  static Handle<Dialog> TheOpen() {
    // There must be such a dialog already, as front() has no meaning for an empty list; callers
    // wait with Shows first.
    return Scenes::FindAll<Dialog>(SceneObject::Inactive::Skipped).front();
  }
  void OpenReports() {
    MenuSystem::MoveToPage({s_menu_report_inbox});
    ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_report_inbox; }));
  }
  /// Behind another dialog, and back.
  void Cover(GuiPageIdentifier dialog) {
    // The dialog beneath is shown anew with its old parameters, and the frames afterwards give it
    // time to overwrite what it should keep.
    DialogSystem::ShowPage({s_dialog_help_scouting});
    ASSERT_TRUE(Shows(s_dialog_help_scouting));
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Shows(dialog));
    Frames(10, 0.05);
  }
};

TEST_F(ComingBackTest, TheMapIsWhereThePlayerLeftIt) {
  // The parameters ask for (60, 50) and a selected tile. Both are then undone by hand, so a map
  // that followed them again would stand at (60, 50) with its panel open.
  OpenMap(MapViewPageParameters{.DesiredFocusPoint = {60, 50}, .SelectTile = true});
  ASSERT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  Map().selection->RemoveSelection();
  Map().mapCamera->SnapToCell({30, 30});
  Frames(3);
  OpenReports();
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Until([] { return MapFacts::IsOpen(); }));
  Frames(10);
  EXPECT_EQ(ToText(Middle()), ToText(IntVector2{30, 30}));
  EXPECT_FALSE(Map().selection->Selected()) << "its panel was closed";
}

TEST_F(ComingBackTest, ALinkLeadsToItsPlaceOnlyOnce) {
  // Reports are opened after each link, so the way back is taken after the second. The map must
  // then show (30, 30), the later place, and not the (60, 50) it was first opened with.
  for (const IntVector2 place : {IntVector2{60, 50}, {30, 30}}) {
    MapFacts::ViewCoordinates({.DesiredFocusPoint = place});
    ASSERT_TRUE(Until([=] { return MapFacts::IsOpen() && Middle() == place; }));
    Frames(5);
    OpenReports();
  }
  MenuSystem::MoveToPreviousPage();  // to the map that the first link has opened
  ASSERT_TRUE(Until([] { return MapFacts::IsOpen(); }));
  Frames(10);
  EXPECT_EQ(ToText(Middle()), ToText(IntVector2{30, 30}));
}

TEST_F(ComingBackTest, ThePlayerNoLongerChoosesAPlaceForHisCity) {
  OpenMap(MapViewPageParameters{.DesiredFocusPoint = {60, 50},
                                .TeleportType = Teleports::AdvancedTeleport});
  EXPECT_EQ(*MapFacts::InTeleportType, Teleports::AdvancedTeleport);
  // Taken after the map has opened for the teleport, so this is the distance that the mode itself
  // asks for.
  const float far = Map().mapCamera->ZoomAmount;
  // Brings the camera nearer; without this the zoom would equal the earlier value whether or not
  // the second call restored it.
  Map().mapCamera->zoom.SetCurveToMin();
  Frames(2);
  ASSERT_LT(Map().mapCamera->ZoomAmount, far);
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {40, 25}, .TeleportType = Teleports::AdvancedTeleport});
  Frames(2);
  // An exact comparison after two frames holds because the zoom is restored in full and not
  // approached slowly.
  EXPECT_EQ(Map().mapCamera->ZoomAmount, far) << "he looks around";
  OpenReports();
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Until([] { return MapFacts::IsOpen(); }));
  // The empty value means that no teleport is being chosen: leaving the map has ended the mode,
  // although the page's parameters still name one.
  EXPECT_EQ(*MapFacts::InTeleportType, Teleports());
}

TEST_F(ComingBackTest, NothingMoreIsOfferedWhereSomethingIsBeingBuilt) {
  OpenMap();
  // A copy made before the building starts, so the tile in the dialog's parameters still looks
  // free when the dialog comes back.
  const auto tile = New<Tile>(*MapData::MainTileContainer().GetTile(42, 25));
  DialogSystem::ShowPage({s_dialog_map_base_list, MapBaseListDialogParameters{tile}});
  ASSERT_TRUE(Shows(s_dialog_map_base_list));
  Press("bases/build");
  const auto list = TheOpen<MapBaseListDialog>();
  // Room is lost when the building has begun, and only then is the list of choices read.
  ASSERT_TRUE(Until([&] { return !list->HasRoom(); }));
  const MapBaseChoiceView& choice = *list->choices->Views().begin();
  EXPECT_EQ(*list->choices->ListSize, 1) << "only what is being built";
  EXPECT_TRUE(choice.IsBeingBuilt && !choice.HasObstacle);
  Cover(s_dialog_map_base_list);
  EXPECT_FALSE(list->HasRoom());
  EXPECT_FALSE(Usable("bases/build")) << "the server would refuse it";
}

TEST_F(ComingBackTest, TheChosenTabStays) {
  OpenMap();
  // The parameters ask for the reinforcements, but the player then picks the enemies, and it is
  // his choice that must outlast the cover.
  DialogSystem::ShowPage(
      {s_dialog_tile_unit_details,
       TileUnitDetailsDialogParameters{.tabToSelect = ManoeuvreTypes::CurrentReinforcements,
                                       .tile = IntVector2{47, 30}}});
  ASSERT_TRUE(Shows(s_dialog_tile_unit_details));
  Press("kinds/enemies");
  Cover(s_dialog_tile_unit_details);
  EXPECT_EQ(*TheOpen<TileUnitDetailsDialog>()->CurrentTab, ManoeuvreTypes::IncomingEnemyAttacks);
}

}  // namespace
