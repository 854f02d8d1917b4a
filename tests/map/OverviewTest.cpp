// The map in small, and the lists of places beside it, by touches.
#include "map/overview/MapLocationIndicatorView.h"
#include "map/overview/MapOverviewDetailView.h"
#include "map/overview/MapOverviewDialog.h"
#include "map/overview/MapOverviewMarkers.h"
#include "map/overview/PlaceChooser.h"
#include "map/overview/RegionPicture.h"

#include "MapTest.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/ScrollView.h"
#include "enums/ArkStates.h"
#include "enums/EffectTypes.h"
#include "enums/Entities.h"
#include "enums/Resources.h"
#include "enums/Teleports.h"
#include "map/overview/MapOverviewCache.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/map/BookmarkState.h"
#include "model/map/MapData.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "ui/lists/DropDownBox.h"
#include "ui/widgets/ConvertPointerClickToLocalSpace.h"
#include "ui/widgets/ServerContent.h"
#include "views/entities/EffectView.h"
#include "world/game/Land.h"

namespace {

using enum GuiPageIdentifier;
using testing::Not;
using Names = std::vector<std::string>;

// Opens the map in its constructor but leaves the overview closed, so that a test can hold or
// refuse the server's answers before the dialog asks for them. Tests without such a need begin
// with OpenOverview.
class OverviewTest : public MapTest {
 protected:
  OverviewTest() : MapTest(true) { OpenMap(); }

  // An ASSERT inside a helper ends only the helper. If the dialog or its list fails to come, the
  // test is marked as failed but still runs on with its next line.
  void OpenOverview() {
    Press("overview");
    ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_map_overview; }));
    ASSERT_TRUE(Lists());
  }
  // Waits for an answer and for at least one entry, so it fails for a list that is rightly empty.
  // It is needed again after each change of tab whose rows are read next.
  bool Lists() {
    return Until([] { return Dialog().content->IsAnswered && !Dialog().DetailContents->empty(); });
  }
  // Looks the dialog up anew with each call, so a test that closes and reopens the overview gets
  // the one that exists then.
  static MapOverviewDialog& Dialog() { return *Scenes::FindAll<MapOverviewDialog>().at(0); }
  static Vector2 Chosen() { return Dialog().place->SelectedLocation; }

  // Takes the index of the entry and calls the callback itself after selecting it, then lets two
  // frames pass before the rows are read. By what the tests expect, 0 sorts by distance and 1 by
  // level, while 2 and 3 list land without the bases on it.
  void SortBy(int sorting) {
    Dialog().sortings->SelectEntry(sorting);
    Dialog().sortings->CallSelectedEntryCallback();
    Frames(2);
  }
  /// All that are listed, also those out of sight.
  static Names Listed() {
    Names names;
    for (const auto& place : *Dialog().DetailContents) names.push_back(place->Name);
    return names;
  }
  /// "3 Gull" for each numbered mark on the picture.
  static Names Marks() {
    // Index counts from 0, so the mark with Index 0 reads "1 Gull". Marks without a name are left
    // out.
    Names names;
    for (const auto& place : *Dialog().Markers) {
      if (!place->Name.empty()) names.push_back(ToText(place->Index + 1) + " " + place->Name);
    }
    return names;
  }
  /// In front of the overview.
  void ShowArk() {
    DialogSystem::ShowPage(
        {s_dialog_ark_info, ArkInfoDialogParameters{BaseState::Instance->GetBase("b3")}});
    ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_ark_info; }));
  }
  // Sets the ark b3 on its way from (40, 25) to the given cell, with ten minutes to go. It changes
  // a message read from the world and pushes it, so b3 must be among the bases of that message.
  void SendArk(IntVector2 to) {
    Server::UpdateBaseStates bases = world.Read<Server::UpdateBaseStates>("bases");
    const auto ark = std::ranges::find(bases.bases, "b3", &Server::Base::baseId);
    ark->state = ArkStates::Deploying;
    ark->task = Server::Task{.startLocation = Server::FloatCoord{40, 25},
                             .endLocation = Server::Coord{to.x, to.y},
                             .startTime = In(0),
                             .endTime = In(600)};
    server.Push(bases);
  }
};

// Follows the whole way from the overview to the tile's panel: choose a place by step or by row,
// press go, and the dialog closes, the tile gets selected and its panel opens.
TEST_F(OverviewTest, LeadsToAPlaceWhosePanelOpens) {
  OpenOverview();
  EXPECT_EQ(Chosen(), Vector2(Middle()));
  Press("whole");
  EXPECT_EQ(*Dialog().place->Region, Me().MapBounds);
  EXPECT_FALSE(Usable("overview/plus_x")) << "there is nothing beyond";
  Press("near");
  Press("overview/plus_x");
  // One step in the near view is 8 cells, from x = 40 to 48. The region moves along with it and
  // reaches at least 16 cells further both ways, to (64, 41).
  EXPECT_EQ(Chosen(), Vector2(48, 25));
  EXPECT_TRUE(Dialog().place->Region->Contains(64, 41));
  SortBy(3);
  Press("overview_land_row");
  const Vector2 chosen = Chosen();
  // Without this check the row might stand for the place that was chosen already, and the
  // comparison after go would prove nothing about the row.
  EXPECT_NE(chosen, Vector2(48, 25));
  Press("overview/go");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  ASSERT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  EXPECT_EQ(Map().selection->Selected()->Location, chosen);
  EXPECT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_map_tile_info); }));
}

// Gives every kind of terrain a single level with four wide numbers, the fullest row that this
// test can make, and measures whether they still fit under the name. The definitions must be
// pushed before the overview opens and builds its rows.
TEST_F(OverviewTest, AllThatLandGivesFindsRoomInItsRow) {
  using enum Resources;
  Server::TerrainLevel gives;
  for (const Resources resource : {Wood, Stone, Iron, Mana}) {
    gives.effects.push_back(
        {.type = EffectTypes::MapResourceRate, .delta = 12'500, .resourceType = resource});
  }
  std::vector<Server::TerrainDefinition> kinds =
      world.Read<Server::UpdateGameDefinitions>("definitions").terrain;
  for (Server::TerrainDefinition& kind : kinds) kind.levels = {gives};
  server.Push(Server::UpdateGameDefinitions{.terrain = kinds});
  OpenOverview();
  Frames(2);
  int shown = 0;
  for (const auto& effect : Scenes::FindAll<EffectView>()) {
    const auto row = effect->Object().GetInParents<MapOverviewDetailView>();
    // Effects are shown elsewhere too; those that have no row of the overview above them are
    // skipped.
    if (!row) continue;
    ++shown;
    const Transform& space = row->GetTransform();
    // Both rectangles are taken in the space of the row, where y grows upwards. So an effect is
    // below the name when its Max().y is no higher than the name's Min().y, with one unit of
    // tolerance.
    const Rect place = RectTransform::Of(*effect).RectIn(space);
    const Rect name = row->Object().Find("title")->GetTransform().AsRect()->RectIn(space);
    EXPECT_GE(place.Min().x, name.Min().x - 1);
    EXPECT_LE(place.Max().y, name.Min().y + 1) << "below the name";
    EXPECT_GE(place.Min().y, RectTransform::Of(*row).LocalRect().Min().y);
  }
  // The loop would also pass if it found nothing. Four is what a single row with all its resources
  // shows.
  EXPECT_GE(shown, 4);
}

// Moves the camera away from the city and checks the pointer that appears: its distance, its room
// beside the ark's pointer, its direction, and that a tap on it leads back.
TEST_F(OverviewTest, ABaseOutOfSightIsPointedTo) {
  // Arks are pointed to as well.
  const auto city = [] {
    // Yields a null handle both when no pointer stands for a city and when there is one that isn't
    // active, so city() can be used as a plain condition.
    const auto all = Scenes::FindAll<MapLocationIndicatorView>();
    const auto found = std::ranges::find_if(all, [](const auto& one) { return *one->IsCity; });
    return found != all.end() && *(*found)->IsActive ? *found : nullptr;
  };
  Frames(2);
  EXPECT_FALSE(city()) << "it is in the middle of the screen";

  // The city stands at (40, 25), so from (60, 25) the pointer has to say 20.
  Map().mapCamera->SnapToCell({60, 25});
  Frames(2);
  ASSERT_TRUE(city());
  EXPECT_EQ(city()->Distance, 20);
  std::vector<Vector2> places;
  for (const auto& one : Scenes::FindAll<MapLocationIndicatorView>()) {
    if (one->IsActive) places.push_back(one->GetTransform().Position().XY());
  }
  ASSERT_GT(places.size(), 1u) << "an ark lies in the same direction";
  EXPECT_GT((places[0] - places[1]).Length(), 60) << "beside it";
  const Vector2 way = city()->GetTransform().Position().XY() - Screen::size / 2;
  const Vector2 wayToCity = OnScreen(40, 25) - Screen::size / 2;
  // The slope alone would also fit a pointer on the opposite side of the screen. Only together
  // with the same sign of x does it prove that the pointer lies in the city's direction from the
  // middle.
  EXPECT_GT(way.x * wayToCity.x, 0);
  EXPECT_NEAR(way.y / way.x, wayToCity.y / wayToCity.x, 0.01);

  Tap(*city()->Object().Find("face"));
  Frames(2);
  EXPECT_TRUE(Map().mapCamera->IsMoving()) << "the player sees the way";
  EXPECT_TRUE(Until([] { return Middle() == IntVector2(40, 25); }));
  EXPECT_TRUE(Until([&] { return !city(); }));
}

// For three cells, checks that the pointers keep off the chosen tile, the text of the warning and
// the middle of the screen.
TEST_F(OverviewTest, WhatPointsToBasesLeavesTheChosenTileFree) {
  for (const IntVector2 cell : {IntVector2{34, 39}, {30, 37}, {36, 47}}) {
    Map().mapCamera->SnapToCell(cell);
    ASSERT_TRUE(Until([this] { return IsComplete(); }));
    Map().selection->SelectTile(cell.x, cell.y);
    // Positions on the screen change as long as the camera moves, so the selection and the camera
    // must both have settled before anything is measured.
    ASSERT_TRUE(Until([&] {
      const Ref<Tile>& chosen = Map().selection->Selected();
      return chosen && chosen->X == cell.x && !Map().mapCamera->IsMoving();
    }));
    Frames(2);
    // The way to the next cell in x is used as half the width and half the height of a tile on the
    // screen. A pointer is beside the tile if it is more than 30 beyond that in at least one
    // direction.
    const Vector2 tile = OnScreen(cell.x, cell.y), half = OnScreen(cell.x + 1, cell.y) - tile;
    const auto heightsOf = [](const SceneObject& shown) {
      std::array<float, 4> heights;
      std::ranges::transform(shown.GetTransform().AsRect()->WorldCorners(), heights.begin(),
                             &Vector3::y);
      return std::ranges::minmax(heights);
    };
    const float top = heightsOf(Named("warning")).max;
    EXPECT_TRUE(Named("warning").ActiveInHierarchy()) << "this land doesn't lie next to his";
    for (const auto& one : Scenes::FindAll<MapLocationIndicatorView>()) {
      if (!one->IsActive) continue;
      EXPECT_GE(heightsOf(one->arrow->Child(0).Object()).min, top) << "what it says can be read";
      const Vector2 place = one->GetTransform().Position().XY(), away = place - tile;
      const bool isBeside =
          std::abs(away.x) > std::abs(half.x) + 30 || std::abs(away.y) > std::abs(half.y) + 30;
      EXPECT_TRUE(isBeside) << cell.x << ", " << cell.y;
      // The edge means the outer quarter on the left or right, or the top quarter. A pointer at
      // 0.2 of the width passes at any height; one at 0.3 passes only above 0.75 of the height.
      const bool isAtEdge =
          std::abs(place.x / Screen::size.x - 0.5f) > 0.25f || place.y > 0.75f * Screen::size.y;
      EXPECT_TRUE(isAtEdge) << "the middle is for touches on the map: " << cell.x << ", " << cell.y;
    }
  }
}

// Tries the three ways to a place other than rows and steps: numbers written into the fields, the
// keyboard's end by the back key, and a touch on the picture.
TEST_F(OverviewTest, APlaceIsFoundByItsCoordinatesAndByATouch) {
  OpenOverview();
  PlaceChooser& place = *Dialog().place;
  place.xInput->text = "-7";
  place.yInput->text = "x";
  // Ending the input of one field takes over both. The -7 is raised to 0, "x" counts as 0, and the
  // corrected number is written back into the field.
  place.yInput->onEndEdit("x");
  EXPECT_EQ(Chosen(), Vector2(0, 0));
  EXPECT_EQ(*place.xInput->text, "0");
  EXPECT_TRUE(place.Region->Contains(0, 0));
  EXPECT_FALSE(Usable("overview/minus_x")) << "the map ends here";
  Tap(place.xInput->Object());
  Type("5");
  Hit(Key::Back);
  EXPECT_EQ(Chosen(), Vector2(5, 0)) << "that only closes the keyboard";

  Press("whole");
  for (const Vector2 cell : {Vector2{10, 20}, Vector2{80, 35}, Vector2{99, 99}}) {
    // PlaceOf turns the cell into a point on the picture for the region shown, so the tap has to
    // come back as the same cell. With the whole map shown the cells are at their smallest, which
    // makes this the strictest case.
    Tap(place.picture->Object(), RegionPicture::PlaceOf(cell, place.Region));
    EXPECT_EQ(Chosen(), cell);
    EXPECT_EQ(Named("pin").GetTransform().AsRect()->anchoredPosition, Vector2())
        << "its tip is there";
  }
}

// A base and the land under it share one entry, and the sorting decides which of the two is shown.
// The rest follows the order of the list through turning it round and changing tabs.
TEST_F(OverviewTest, OfLandWithABaseOnlyOneIsListed) {
  OpenOverview();
  const auto isBase = [](const auto& place) { return bool(place->BaseData); };
  EXPECT_EQ(Listed().front(), "City");
  EXPECT_EQ(std::ranges::count_if(*Dialog().DetailContents, isBase), 3) << "city, base and ark";
  const std::size_t count = Listed().size();
  SortBy(2);
  EXPECT_EQ(std::ranges::count_if(*Dialog().DetailContents, isBase), 0);
  // The same count as before shows that the three bases were replaced by their land and not just
  // dropped.
  EXPECT_EQ(Listed().size(), count);

  SortBy(0);
  const Names byDistance = Listed();
  auto& list = The<ScrollView>("asked/places");
  list.ScrollToEnd();
  // VerticalPosition is 1 at the top and 0 at the end. Being below a half first makes sure that
  // turning the list round really had to scroll it back.
  ASSERT_LT(list.VerticalPosition(), 0.5f);
  Press("turn_round");
  Frames(2);
  EXPECT_EQ(list.VerticalPosition(), 1) << "those that come first now are seen";
  EXPECT_EQ(Listed().back(), "City");
  EXPECT_EQ(Dialog().sortings->SelectedIndex(), 0);
  Press("objectives");
  ASSERT_TRUE(Lists());
  SortBy(1);
  std::vector<int> levels;
  for (const auto& place : *Dialog().DetailContents)
    levels.push_back(place->TileData->BuildingLevel);
  EXPECT_TRUE(std::ranges::is_sorted(levels)) << testing::PrintToString(levels);
  Press("own");
  ASSERT_TRUE(Lists());
  // The own places were last seen turned round, and the other tab was sorted by level since.
  // Coming back gives the list by distance in its first direction again.
  EXPECT_EQ(Listed(), byDistance);
}

// The push changes a base that is listed, and the open choice of sortings must survive that.
TEST_F(OverviewTest, APushLeavesTheChoiceOfAnOrderOpen) {
  OpenOverview();
  Press("sorting");
  ASSERT_TRUE(Dialog().sortings->list->ActiveSelf());
  SendArk({42, 25});
  EXPECT_TRUE(Dialog().sortings->list->ActiveSelf());
}

// While an ark travels the picture has two marks for it, and the shared number tells which
// destination belongs to which ark. The list gets no second entry for the cell it is heading to.
TEST_F(OverviewTest, AnArkAndWhereItIsHeadingHaveTheSameNumber) {
  OpenOverview();
  SendArk({42, 25});
  const auto marks = [] { return Marks(); };
  ASSERT_TRUE(Until([&] { return std::ranges::count(marks(), "1 Destination of Gull") == 1; }))
      << testing::PrintToString(marks());
  EXPECT_THAT(marks(), testing::Contains("1 Gull"));
  const auto isDestination = [](const auto& place) { return place->Location == Vector2{42, 25}; };
  EXPECT_EQ(std::ranges::count_if(*Dialog().DetailContents, isDestination), 1) << "the land stays";
  SortBy(3);
  EXPECT_THAT(Listed(), Not(testing::Contains("Gull")));
}

// A push that arrives while another dialog covers the overview must still reach its marks, yet
// must not reset the chosen place. Closing all pages, on the other hand, does end the overview,
// and the next one starts afresh.
TEST_F(OverviewTest, ADialogInFrontOfItChangesNothing) {
  OpenOverview();
  Dialog().place->Select({12, 34});
  ShowArk();
  SendArk({42, 25});
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_map_overview; }));
  EXPECT_EQ(Chosen(), Vector2(12, 34));
  EXPECT_THAT(Marks(), testing::Contains("1 Destination of Gull"));

  Press("objectives");
  ShowArk();
  DialogSystem::CloseAllPages();
  OpenOverview();
  EXPECT_EQ(Chosen(), Vector2(Middle())) << "it was closed as well";
  EXPECT_EQ(Dialog().CurrentTab, MapOverviewDialog::SubPage::Tiles);
}

// Holds back the answer for the first tab, changes to the objectives and only then lets the answer
// go. It must not fill the list of the tab that is open by now.
TEST_F(OverviewTest, AListThatComesTooLateIsNotShown) {
  world.game.Hold<Server::TileListRequest>();
  Press("overview");
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_map_overview; }));
  EXPECT_TRUE(Dialog().DetailContents->empty());
  bool isAnswered = false;  // and so is what was asked before
  // This request is sent after the overview's own. Once its callback has run, the late answer has
  // been dealt with too, and the check below can't pass merely by being too early.
  GameServer4X::Send(Server::TileListRequest(), {kNoOwner, [&] { isAnswered = true; }});
  Press("objectives");
  world.game.Release();
  ASSERT_TRUE(Until([&] { return isAnswered; }) && Lists());
  for (const auto& place : *Dialog().DetailContents) {
    EXPECT_EQ(place->Type, MapOverviewDetailEntry::EntryType::Objective) << place->Name;
  }
}

TEST_F(OverviewTest, ARefusedListCanBeAskedForAgain) {
  world.game.Refuse<Server::TileListRequest>();
  Press("overview");
  EXPECT_TRUE(Until([] { return bool(Usable("asked/again")); }));
}

TEST_F(OverviewTest, OwnersAreShownFromNear) {
  OpenOverview();
  // The picture covers just the region, so its first pixel is the cell (xMin, yMin): in a region
  // that begins at x = 20, cell 42 is column 22. Without a picture the result has alpha 0, the
  // same as for land that is nobody's.
  const auto colourAt = [](int x, int y) {
    const Grid::Region& region = Dialog().place->Region;
    for (const auto& picture : Scenes::FindAll<RegionPicture>(SceneObject::Inactive::Skipped)) {
      if (picture->Name() != "owners" || !*picture->texture) continue;
      return (*picture->texture)->picture.At(x - region.xMin, y - region.yMin);
    }
    return Colour8(0, 0, 0, 0);
  };
  ASSERT_TRUE(Until([&] { return colourAt(42, 25).a > 0; }));
  EXPECT_EQ(colourAt(40, 25), colourAt(42, 25)) << "all is the player's";
  EXPECT_GT(colourAt(30, 30).a, 0);
  EXPECT_NE(colourAt(30, 30), colourAt(42, 25));
  EXPECT_EQ(colourAt(35, 35).a, 0) << "nobody's";
  Press("whole");
  EXPECT_EQ(colourAt(42, 25).a, 0);

  const auto waits = [] { return bool(Search("asking", SceneObject::Inactive::Skipped)); };
  // Holding the answer keeps the sign of waiting up long enough to be seen. Going back to the
  // whole map must remove it although the answer is still due.
  world.game.Hold<Server::MapOverviewRequest>();
  Press("near");
  EXPECT_TRUE(waits());
  Press("whole");
  EXPECT_FALSE(waits()) << "there it shows no owners";
}

// With a teleport under way, go only moves the view. It neither ends the teleport nor selects the
// tile, unlike in the first test.
TEST_F(OverviewTest, WhoChoosesAPlaceToTeleportToMayLookForItInTheOverview) {
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {40, 25}, .TeleportType = Teleports::AdvancedTeleport});
  ASSERT_TRUE(Until([this] { return IsComplete(); }));
  OpenOverview();
  Press("overview_land_row/go");
  Frames(5);
  EXPECT_TRUE(*MapFacts::InTeleportType == Teleports::AdvancedTeleport);
  EXPECT_FALSE(Map().selection->Selected()) << "he only looks there";
}

// Uses the small map as a player would: unfold it, jump to a bookmark and back to the city, and
// lose it to the panel of a tile. Leaving the page folds it, so the button to unfold it is there
// again.
TEST_F(OverviewTest, OverTheMapTheSmallOneUnfolds) {
  BookmarkState::Instance->AddBookmark(BookmarkDataTypeLocation(44, 28), "Bay");
  Press("small_map");
  Press("kept");
  ASSERT_TRUE(Until([] { return bool(Usable("overview_march_row")); }));
  Press("overview_march_row");
  EXPECT_TRUE(Until([] { return Middle() == IntVector2{44, 28}; }));
  Press("panel/city");
  EXPECT_TRUE(Until([] { return Middle() == IntVector2{40, 25}; }));
  ASSERT_TRUE(Until([this] { return IsComplete(); }));
  TapCell(40, 25);
  EXPECT_TRUE(Until([] { return !Usable("panel/fold"); })) << "the tile's panel needs its place";

  Press("small_map");
  EXPECT_TRUE(Usable("panel/fold"));
  MenuSystem::MoveToPage({s_menu_bookmark_page});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_bookmark_page; }));
  OpenMap();
  EXPECT_TRUE(Until([] { return bool(Usable("small_map")); })) << "it is folded again";
}

TEST(MapOverviewCacheTest, ReadsRunsOfOwners) {
  using enum MapOverviewCache::OwnershipKind;
  MapOverviewCache cache;
  // Ten free cells, five of the player's, then more enemies than any chunk has.
  cache.Add({.x = 1, .y = 0, .data = {0x14, 0x45, 0x7ffffff3, 0x45}});
  // The chunk with x = 1 begins at cell 16, so 25 is its tenth cell, 26 to 30 are the player's
  // five, and 31 ends its first row. The last run is longer than the chunk and must stop at (31,
  // 15) without touching cell 32.
  EXPECT_EQ(cache.At({25, 0}), Free);
  EXPECT_EQ(cache.At({26, 0}), Self);
  EXPECT_EQ(cache.At({30, 0}), Self);
  EXPECT_EQ(cache.At({31, 0}), Enemy);
  EXPECT_EQ(cache.At({31, 15}), Enemy);
  EXPECT_EQ(cache.At({32, 0}), Free) << "another chunk";
  // A chunk without data replaces the old one as a whole, and its cells count as free.
  cache.Add({.x = 1, .y = 0});
  EXPECT_EQ(cache.At({31, 0}), Free) << "the newer one counts";
}

}  // namespace
