/*
 * Checks which signs a tile on the map carries, what they say and how they react to time, zoom and
 * touches. Most tests open the map, push a single tile at kCell as the server would, let frames
 * pass and read the overlays from the children of the tile's view. The map isn't opened by the
 * fixture, so each test has to do that before its first Push.
 */
#include "map/signs/TileOverlayManager.h"

#include "MapTest.h"
#include "definitions/GameDefinitions.h"
#include "engine/widgets/Text.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "enums/Terrains.h"
#include "map/signs/NamePlateOverlay.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "protocol/Map.h"
#include "views/tiles/TilePool.h"

namespace {

class TileOverlaysTest : public MapTest {
 protected:
  /// The server tells of a tile; its owner is "1", who plays, or another one.
  void Push(Server::TileData tile, const std::string& owner = "1") {
    Server::MapDataRegion region{
        .xMin = kCell.x, .yMin = kCell.y, .xMax = kCell.x, .yMax = kCell.y};
    region.playerIdTable = {owner};
    tile.position = Server::Coord{.x = kCell.x, .y = kCell.y};
    tile.terrainType = Terrains::None;
    // The index counts from 1 into the table of players; 0 means that the land is nobody's.
    tile.playerIdIndex = owner.empty() ? 0 : 1;
    region.fullTiles = {std::move(tile)};
    server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 1, .isBroadcast = true});
    ShowSigns();
  }
  void ShowSigns() { Frames(40); }
  /// The names of those that the tile has.
  std::vector<std::string> Signs() {
    std::vector<std::string> names;
    const Transform& view = View(kCell.x, kCell.y)->GetTransform();
    for (int i = 0; i < view.ChildCount(); ++i) {
      // An overlay can stay a child of the view while it is hidden, so only those shown count. The
      // names are sorted, and the expected ones have to be written in alphabetical order.
      const Handle<TileOverlay> overlay = view.Child(i).Object().Get<TileOverlay>();
      if (overlay && overlay->IsShown()) names.push_back(view.Child(i).Name());
    }
    std::ranges::sort(names);
    return names;
  }
  std::string TextOf(const std::string& sign, const std::string& text) {
    const SceneObject& view = View(kCell.x, kCell.y)->Object();
    return *view.Find(sign)->Find(text)->Get<Text>()->text;
  }
  static Server::BaseTileData BaseOf(Entities type, const std::string& player = "") {
    return {.baseId = "x",
            .baseType = type,
            .privacyType = Privacy::Tharnum,
            .baseLevel = 3,
            .playerId = player};
  }

  using Names = std::vector<std::string>;
  static constexpr IntVector2 kCell{42, 28};
};

// All cases use the same cell one after the other, so each also proves that the signs of the case
// before are gone.
TEST_F(TileOverlaysTest, EachTileHasTheSignsThatAreMeantForIt) {
  OpenMap();
  const std::int64_t soon = In(3000);
  const int full = GameDefinitions::GlobalSettingAsInt(GlobalSettings::InitialFieldHP);
  Server::BaseTileData leaving = BaseOf(Entities::Ruin);
  leaving.despawnTime = soon;
  Server::BaseTileData nameless = BaseOf(Entities::RaidBoss);
  nameless.baseId.reset();
  nameless.despawnTime = soon;
  Server::BaseTileData tower = BaseOf(Entities::DebrisTower, "5");
  tower.baseSubType = 7;  // held
  tower.despawnTime = In(50000);
  // A large building covers several tiles, and its position tells which one is the middle. With
  // "here" the pushed tile is that middle and carries the sign; with "there" it is only the edge
  // and has none.
  const Server::Coord here{kCell.x, kCell.y}, there{kCell.x + 1, kCell.y};
  const struct {
    const char* what;
    Server::TileData tile;
    std::string owner;
    Names signs;
  } cases[] = {
      {"the player's land", {.fieldHP = full}, "1", {}},
      {"after an attack", {.fieldHP = full - 1}, "1", {"hit_points"}},
      {"nobody's", {.fieldHP = full - 1}, "", {}},
      {"being released",
       {.releaseTimerEnd = soon, .isBeingReleased = true, .fieldHP = full},
       "1",
       {"event"}},
      {"an enemy's, as far as one sees",
       {.releaseTimerEnd = soon, .isBeingReleased = true, .fieldHP = full},
       "5",
       {}},
      {"protected", {.isProtected = true, .fieldHP = full}, "5", {"protected"}},
      {"a city",
       {.bases = {BaseOf(Entities::City, "5")}, .fieldHP = full},
       "5",
       {"name_plate", "subjugated"}},
      {"a ruin", {.bases = {leaving}}, "", {"despawn", "name_plate"}},
      {"an ark", {.bases = {BaseOf(Entities::Ark, "5")}, .fieldHP = full}, "5", {"name_plate"}},
      {"a lair of which little is told", {.bases = {nameless}}, "", {"despawn", "name_plate"}},
      {"about to leave",
       {.teleportingFrom = true, .teleportTimeEnd = soon, .fieldHP = full},
       "1",
       {"event", "teleport"}},
      {"the middle of a monument",
       {.isProtected = true,
        .isLargeBuilding = true,
        .largeBuildingPosition = here,
        .fieldHP = full},
       "5",
       {"protected"}},
      {"a held tower", {.bases = {tower}, .fieldHP = full}, "5", {"event", "name_plate"}},
      {"the edge of a monument",
       {.isProtected = true,
        .isLargeBuilding = true,
        .largeBuildingPosition = there,
        .fieldHP = full},
       "5",
       {}},
  };
  for (const auto& c : cases) {
    Push(c.tile, c.owner);
    EXPECT_EQ(Signs(), c.signs) << c.what;
  }
}

TEST_F(TileOverlaysTest, TheLandOfNewPlayersIsMarkedWhileTheyAreProtected) {
  OpenMap();
  Push({.fieldHP = -1}, "new");  // nobody knows him yet
  // Protection is first given and then taken away, so the sign has to appear and to vanish without
  // another push of the tile.
  for (const bool isProtected : {true, false}) {
    server.Push(Server::UpdatePlayerData{
        .players = {{.playerId = "new", .underNewPlayerProtection = isProtected}}});
    ShowSigns();
    EXPECT_EQ(std::ranges::count(Signs(), "protected"), isProtected);
  }
}

// Shows a kept region in place of the live map. The release ended 50 minutes ago, so a sign for it
// could only count down to nothing; the hit points, 400 of 1,000, are still shown.
TEST_F(TileOverlaysTest, NothingCountsDownInAViewThatThePlayerHasKept) {
  Server::MapDataRegion region{
      .xMin = kCell.x - 1, .yMin = kCell.y - 1, .xMax = kCell.x + 1, .yMax = kCell.y + 1};
  region.playerIdTable = {"1"};
  region.fullTiles = {{.position = Server::Coord{.x = kCell.x, .y = kCell.y},
                       .terrainType = Terrains::None,
                       .playerIdIndex = 1,
                       .releaseTimerEnd = In(-3000),
                       .isBeingReleased = true,
                       .fieldHP = 400}};
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_main_map, MapViewPageParameters::OfSnapshot(region)});
  ASSERT_TRUE(Until([] { return MapView::Instance && View(kCell.x, kCell.y); }));
  ShowSigns();
  EXPECT_EQ(Signs(), Names{"hit_points"});
}

TEST_F(TileOverlaysTest, HitPointsRecover) {
  OpenMap();
  Push({.fieldHP = 400});
  EXPECT_EQ(TextOf("hit_points", "amount"), "400 / 1,000");
  // An hour brings 500 points, from 400 to 900. The second hour would lead to 1,400 but stops at
  // 1,000, and full land has no sign.
  Skip(3600);
  Frames(30, 0.05);
  EXPECT_EQ(TextOf("hit_points", "amount"), "900 / 1,000");
  Skip(3600);
  Frames(30, 0.05);
  EXPECT_EQ(Signs(), Names());
}

TEST_F(TileOverlaysTest, ThoseAboveATileStandOneOverTheOther) {
  OpenMap();
  Push({.releaseTimerEnd = In(3000), .isBeingReleased = true, .fieldHP = 400});
  // 3000 seconds are 50 minutes; the second value allows for a second that passes while the signs
  // appear.
  EXPECT_THAT(TextOf("event", "time"), testing::AnyOf("00:50:00", "00:49:59"));
  const SceneObject& view = View(kCell.x, kCell.y)->Object();
  const auto heightOf = [&](const char* sign) {
    return view.Find(sign)->GetTransform().LocalPosition().y;
  };
  EXPECT_GT(heightOf("event"), heightOf("hit_points") + 1);
  const float above = heightOf("event");
  // From 400 the land is full after 72 minutes, so ten hours are ample. The upper sign must then
  // move down into the free place.
  Skip(36000);
  Frames(30, 0.05);
  EXPECT_LT(heightOf("event"), above) << "the hit points are gone";
}

TEST_F(TileOverlaysTest, PlatesNameWhoIsThere) {
  OpenMap();
  const auto plate = [this] {
    return View(kCell.x, kCell.y)->Object().GetInChildren<NamePlateOverlay>();
  };
  Push({.bases = {BaseOf(Entities::City, "unknown")}}, "unknown");
  EXPECT_EQ(*plate()->Name, "") << "the server has not told of him";
  Server::Player told{.playerId = "unknown"};
  told.name = "Wulfric";
  server.Push(Server::UpdatePlayerData{.players = {told}});
  EXPECT_EQ(*plate()->Name, "Wulfric");

  // The land is nobody's here; the holder's name comes from the player's id in the base.
  Push({.bases = {BaseOf(Entities::Tower, "2")}}, "");
  EXPECT_TRUE(Until([&] { return *plate()->Holder == "Maerwyn"; }));
  EXPECT_EQ(plate()->Level, 3);
  const Handle<Text> name = plate()->Object().Find("name")->Get<Text>();
  EXPECT_TRUE(name->ActiveAndEnabled());
  Map().mapCamera->ForceToFullZoom();
  Frames(2);
  EXPECT_FALSE(name->ActiveAndEnabled()) << "from far away the level is enough";
  Server::BaseTileData beginner = BaseOf(Entities::Tower);
  beginner.baseLevel = 0;
  // The camera is still far away. The handle to the name was taken before this push, so the check
  // counts on the view keeping the same plate for the new base.
  Push({.bases = {beginner}}, "");
  EXPECT_TRUE(name->ActiveAndEnabled()) << "it has none";

  // Plain land gets a plate only while it is chosen. Closing the pages ends the choice, so the
  // plate must not come back with the map.
  Push({}, "2");
  EXPECT_FALSE(plate());
  TapCell(kCell.x, kCell.y);
  ShowSigns();
  ASSERT_TRUE(plate()) << "of chosen land the owner is named";
  EXPECT_EQ(*plate()->Name, "Maerwyn");
  MenuSystem::CloseAllPages();
  Frames(2);
  OpenMap();
  ShowSigns();
  EXPECT_FALSE(plate());
}

TEST_F(TileOverlaysTest, ATapOnAPlateLeadsToThePlayerAndADragMovesTheMap) {
  OpenMap();
  Push({.bases = {BaseOf(Entities::City, "2")}}, "2");
  const Handle<SceneObject> row = View(kCell.x, kCell.y)->Object().Find("row");
  const Vector2 at = Map().mapCamera->Camera->WorldToScreen(row->GetTransform().Position()).XY();
  const IntVector2 before = Middle();
  finger.Down(at);
  Frames(2);
  // Ten moves of 30 pixels with a frame after each make a drag of 300. It starts on the plate, yet
  // it must move the map and open no profile.
  for (int i = 1; i <= 10; ++i) {
    finger.Move(at + Vector2{30.0f * float(i), 0});
    Frames(1);
  }
  finger.Up();
  Frames(2);
  EXPECT_FALSE(Middle() == before);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), GuiPageIdentifier());
  // The drag has moved the plate away from the point; only with the camera back where it was does
  // the second touch hit it.
  Map().mapCamera->SnapToCell(before);
  Frames(2);
  finger.Down(at);
  Frames(1);
  finger.Up();
  EXPECT_TRUE(Until([] {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_player_profile;
  }));
  EXPECT_FALSE(Map().selection->Selected()) << "that was no tap on the tile";

  View(36, 20)->Object().GetInChildren<NamePlateOverlay>()->GoToOwnerPlayerProfile();
  EXPECT_TRUE(Until([] {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_ark_info;
  })) << "his own ark";
}

}  // namespace
