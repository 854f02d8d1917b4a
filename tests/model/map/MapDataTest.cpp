/*
 * Checks how the client's copy of the map is asked for, unpacked, kept up to date and forgotten
 * again. A view request leads to a request for chunks, the answer fills the one tile container in
 * MapData, and onTilesChanged names the region to draw anew. The tests either look at a place and
 * wait for that event, or push the server's messages themselves and read the tiles afterwards.
 * Since MapData is shared and static, a session's end is used where a test needs it empty.
 */
#include "model/map/MapData.h"

#include <gmock/gmock.h>

#include "definitions/GameDefinitions.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "enums/Teleports.h"
#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/StateTest.h"
#include "model/bases/Base.h"
#include "protocol/Alliance.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "protocol/Player.h"
#include "saving/PropertyStore.h"

namespace {

using testing::ElementsAre;

// Builds the number in which the server sends a plain tile. Each factor is the product of the
// ranges before it: 48 columns, 48 rows (48 * 48 = 2304) and 40 terrains (2304 * 40 = 92160). So x
// and y must stay below 48 and the terrain below 40, or they spill into the next field. The player
// is a position in the table of ids, counted from 1, with 0 for nobody.
std::int32_t Packed(int x, int y, int terrain, int player = 0, int teleport = 0) {
  return x + 48 * y + 2304 * terrain + 92160 * player + 212336640 * teleport;
}

class MapDataTest : public StateTest {
 protected:
  MapDataTest() {
    MapData::onTilesChanged +=
        {kNoOwner, [this](const Grid::Region& region) { changed.push_back(region); }};
  }

  /// Looks at a place, and waits for the tiles.
  void View(int x, int y, bool force = false) {
    // Emptied first, so that the wait can't end on an event from an earlier view. A place that
    // causes no request would let the wait run out, unless force makes MapData forget where it
    // looked.
    changed.clear();
    if (force) MapData::ForgetView();
    MapData::RequestCurrentMapView(x, y);
    EXPECT_TRUE(TestServer::WaitUntil([&] { return !changed.empty(); }));
  }
  std::vector<IntVector2> NextChunks() {
    std::vector<IntVector2> chunks;
    for (const auto& chunk : server.Next<Server::RegionRequest>().chunkList) {
      chunks.push_back({chunk.x, chunk.y});
    }
    return chunks;
  }
  /// Tells of cells of a region that begins at (0, 0).
  void Tell(std::vector<std::int32_t> packed, std::vector<Server::TileData> full = {}) {
    // The table of ids gives the player numbers in the tiles their meaning: 1 is "1", 2 is "2" and
    // 3 is "9". Player "1" is the one who plays.
    server.Push(Server::RegionResponse{
        .mapRegion = Server::MapDataRegion{.xMax = 15,
                                           .yMax = 15,
                                           .packedTiles = std::move(packed),
                                           .fullTiles = std::move(full),
                                           .playerIdTable = {"1", "2", "9"}}});
  }
  static const Tile& At(int x, int y) { return *MapData::MainTileContainer().GetTile(x, y); }

  std::vector<Grid::Region> changed;
};

TEST_F(MapDataTest, AsksForTheChunksAroundThePlaceAndWatchesThem) {
  View(40, 25);
  const auto request = server.Next<Server::RegionRequest>();
  // Place (40, 25) lies in chunk (2, 1). With the chunks around it that makes columns 1 to 3 and
  // rows 0 to 2, which are cells 16 to 63 and 0 to 47.
  EXPECT_TRUE(request.monitorChunks);
  EXPECT_EQ(Grid::Region(request.xMin, request.xMax, request.yMin, request.yMax),
            Grid::Region(16, 63, 0, 47));
  EXPECT_EQ(request.chunkList.size(), 9u);
  EXPECT_EQ(MapData::TileCount(), 48 * 48);
  // The region told is one cell wider on every side, as the neighbours' looks depend on the tiles
  // that came.
  EXPECT_THAT(changed, ElementsAre(Grid::Region(15, 64, -1, 48)));
  EXPECT_EQ(At(40, 25).BuildingType, Entities::City);
  EXPECT_EQ(At(40, 25).OccupiedBy, TileStates::Mine);
  EXPECT_EQ(At(40, 27).PlayerId, "1");
  EXPECT_FALSE(At(16, 0).IsFake);

  // Up to four cells beyond its chunk the view moves without a word.
  MapData::RequestCurrentMapView(51, 25);
  // Chunk 2 ends at 47, so 51 is still within the four cells and 52 is not. The view moves on to
  // chunks 2 to 4, of which only column 4 is missing here.
  View(52, 25);
  EXPECT_THAT(NextChunks(), ElementsAre(IntVector2{4, 0}, IntVector2{4, 1}, IntVector2{4, 2}));
  // A forced view still sends a request, but with no chunks in it, because all of them are held
  // already.
  View(52, 25, true);
  EXPECT_THAT(NextChunks(), ElementsAre());

  // At the edge of the map there are fewer.
  View(127, 127);
  EXPECT_EQ(NextChunks().size(), 4u);
}

TEST_F(MapDataTest, APlaceOffTheMapLeadsToItsEdge) {
  // The largest int leaves no room for adding a margin to it, so the place has to be brought onto
  // the map before any sums are done.
  constexpr int kFar = std::numeric_limits<int>::max();
  for (IntVector2 place : {IntVector2{3000, 0}, {kFar, -kFar}}) {
    // Empties the map, so that the second place is asked for from the start like the first.
    SessionEvents::_onShutdown();
    View(place.x, place.y);
    EXPECT_LE(MapData::TileCount(), 48 * 48);
    server.Next<Server::RegionRequest>();
    // The same far place again must be recognised as the view already shown, though it differs
    // from the edge where the view came to rest.
    MapData::RequestCurrentMapView(place.x, place.y);
    Frames(2);
    EXPECT_FALSE(world.game.Take<Server::RegionRequest>()) << "asks in every frame";
  }
}

TEST_F(MapDataTest, AroundLandThatChangesHandsAllIsDrawnAnew) {
  const auto tell = [this](int owner) {
    std::vector<std::int32_t> packed;
    for (int y = 4; y <= 6; ++y) {
      for (int x = 4; x <= 6; ++x) {
        packed.push_back(Packed(x, y, 1, x == 5 && y == 5 ? owner : 0));
      }
    }
    Tell(packed);
  };
  // The nine cells are sent twice, and between the two only the owner of the middle one differs.
  // The flags are cleared in between, so those found set later stem from the second message.
  tell(0);
  for (const auto& [key, tile] : MapData::MainTileContainer().TileDictionary()) {
    tile->ForceRefresh = false;  // as the views do
  }
  tell(1);
  for (const IntVector2 near : {IntVector2{4, 4}, {5, 4}, {6, 4}, {4, 5}, {6, 5}, {4, 6}, {6, 6}}) {
    EXPECT_TRUE(At(near.x, near.y).ForceRefresh) << ToText(near);
  }
}

TEST_F(MapDataTest, AsksForChangedChunksWithTheAgeOfItsCopy) {
  View(40, 25);
  server.Next<Server::RegionRequest>();
  // Chunk (1, 1) is part of the view, while (-5, 0) has never been loaded. Each is asked for by
  // itself, in the order in which they were named, and without changing what is being watched.
  server.Push(Server::MapChunksDirty{.chunks = {{.x = 1, .y = 1}, {.x = -5, .y = 0}}});
  const auto known = server.Next<Server::RegionRequest>();
  const auto unknown = server.Next<Server::RegionRequest>();
  EXPECT_FALSE(known.monitorChunks);
  EXPECT_EQ(known.xMin, 16);
  EXPECT_EQ(known.yMax, 31);
  EXPECT_GT(known.chunkList.at(0).lastUpdate, 0);
  // Zero says that there is no copy whose age could be told.
  EXPECT_EQ(unknown.chunkList.at(0).lastUpdate, 0);
}

TEST_F(MapDataTest, AsksAgainForWhatTheLineCutOff) {
  // Held answers keep both requests open until the line is lost.
  world.game.Hold<Server::RegionRequest>();
  MapData::RequestCurrentMapView(40, 25);
  server.Push(Server::MapChunksDirty{.chunks = {{.x = -5, .y = 0}}});
  LoseLine();
  std::map<int, std::size_t> chunks;  // by the left side of what is asked for
  for (int i = 0; i < 2; ++i) {
    const auto request = server.Next<Server::RegionRequest>();
    // Keyed by the left side, so the order in which the requests come doesn't matter: chunk -5
    // begins at -80, the view at 16.
    chunks[request.xMin] = request.chunkList.size();
  }
  EXPECT_THAT(chunks, ElementsAre(testing::Pair(-80, 1), testing::Pair(16, 9)));
}

TEST_F(MapDataTest, ForgetsWhatWasLookedAtLongestAgo) {
  // This asks for a region without moving the view there, and the tile is then put in by hand.
  MapData::RequestRegionMapData({-200, -190, 0, 10});
  MapData::MainTileContainer().AddTile(-195, 5);
  Frames(1, 1);
  // The four views share no chunk and hold up to 2304 tiles each. The second that passes after
  // each gives them different ages, by which the oldest is found.
  for (int x : {-100, -40, 20, 80}) {
    View(x, 0);
    Frames(1, 1);
  }
  Frames(20);
  EXPECT_LE(MapData::TileCount(), MapData::tilesInMemoryThreshold);
  EXPECT_FALSE(MapData::MainTileContainer().GetTile(-195, 5)) << "it was seen from afar";
  EXPECT_FALSE(MapData::MainTileContainer().GetTile(-100, 0));
  EXPECT_TRUE(MapData::MainTileContainer().GetTile(80, 0));

  SessionEvents::_onShutdown();
  EXPECT_EQ(MapData::TileCount(), 0);
  EXPECT_EQ(MapData::ChunkCount(), 0);
}

TEST_F(MapDataTest, NewsFromAfarLeaveAloneWhatThePlayerLooksAt) {
  View(40, 25);
  Server::RegionResponse news{.mapRegion = Server::MapDataRegion{}, .isBroadcast = true};
  for (int i = 0; i < 7000; ++i) {
    // Gives 7000 different cells, 100 columns from -100 down to -199 and 70 rows, enough to press
    // for room without touching the view.
    news.mapRegion->fullTiles.push_back({.position = Server::Coord{-100 - i % 100, i / 100}});
  }
  server.Push(news);
  Frames(12);
  EXPECT_EQ(At(40, 25).BuildingType, Entities::City);
  EXPECT_TRUE(MapData::MainTileContainer().GetTile(16, 0));
}

TEST_F(MapDataTest, UnpacksPlainTiles) {
  Tell({Packed(0, 0, 0), Packed(11, 7, 2, 2, 1), Packed(3, 1, 4, 0, 20)});
  EXPECT_EQ(At(0, 0).Terrain, Terrains::None);
  EXPECT_EQ(At(0, 0).OccupiedBy, TileStates::Empty);
  EXPECT_FALSE(At(0, 0).CanTeleportTo);
  // The number in a plain tile is an index into terrainRemap, not the terrain itself.
  EXPECT_EQ(At(11, 7).Terrain, GameDefinitions::terrainRemap[2]);
  EXPECT_EQ(At(11, 7).PlayerId, "2");
  EXPECT_TRUE(At(11, 7).CanTeleportTo);
  // Plain tiles say nothing of hit points, and -1 stands for unknown.
  EXPECT_EQ(At(11, 7).FieldHP, -1);
  EXPECT_TRUE(At(3, 1).CanTeleportTo);
}

TEST_F(MapDataTest, LeavesOutTilesThatNameWhatIsNotThere) {
  // Three of the four tiles are dropped: one for its terrain, and two for player 4, as the table
  // holds three ids. The good one among them is kept, and a single log entry counts the rest.
  Tell({Packed(1, 1, 39), Packed(2, 1, 0, 4), Packed(3, 1, 0)},
       {{.position = Server::Coord{.x = 4, .y = 1}, .playerIdIndex = 4}});
  EXPECT_EQ(MapData::TileCount(), 1);
  EXPECT_TRUE(MapData::MainTileContainer().GetTile(3, 1));
  EXPECT_THAT(logged, testing::Contains(testing::HasSubstr("3 map tiles")));
}

TEST_F(MapDataTest, KeepsDetailsThroughFullDataButNotThroughPlainTiles) {
  const Server::Coord cell{.x = 2, .y = 3};
  // The first base is private to player "9", so the tile has to show the second one.
  const Server::BaseTileData hidden{
      .baseId = "o1", .baseType = Entities::Ruin, .privacyId = "9", .privacyType = Privacy::Player};
  const Server::BaseTileData shown{
      .baseId = "o2", .baseType = Entities::Horde, .privacyType = Privacy::Tharnum, .baseLevel = 3};
  const Server::TileData tile{.position = cell,
                              .terrainType = Terrains::None,
                              .bases = {hidden, shown},
                              .isProtected = true};
  Tell({}, {tile});
  server.Push(Server::UpdateDetailedTileInfo{
      .tile = Server::DetailedTileData{.position = cell,
                                       .fieldHP = 70,
                                       .reinforcements = {{.squadId = "s"}},
                                       .protectionTimeEnd = 5}});
  // The same full data again carries no squads and no end of the protection; both must survive
  // from the detailed message.
  Tell({}, {tile});
  EXPECT_EQ(At(2, 3).BuildingType, Entities::Horde);
  EXPECT_EQ(At(2, 3).BuildingLevel, 3);
  EXPECT_EQ(At(2, 3).ReinforcementSquads.size(), 1u);
  EXPECT_EQ(At(2, 3).ProtectionTimeEnd, 5);
  // A plain tile has nothing on it, so whatever was known of the cell goes.
  Tell({Packed(2, 3, 1)});
  EXPECT_EQ(At(2, 3).BuildingType, Entities::None);
  EXPECT_FALSE(At(2, 3).IsProtected);
  EXPECT_TRUE(At(2, 3).ReinforcementSquads.empty());
}

TEST_F(MapDataTest, ATowerThatWasCapturedBeforeSaysSo) {
  const Server::Coord cell{.x = 2, .y = 3};
  const Server::BaseTileData tower{
      .baseId = "o1", .baseType = Entities::DebrisTower, .privacyType = Privacy::Tharnum};
  Tell({}, {{.position = cell, .terrainType = Terrains::None, .bases = {tower}}});
  EXPECT_FALSE(At(2, 3).FindTileBase()->HasDebrisTowerBeenCaptured);
  server.Push(Server::UpdateDetailedTileInfo{
      .tile = Server::DetailedTileData{.position = cell, .hasDebrisTowerBeenCaptured = true}});
  EXPECT_TRUE(At(2, 3).FindTileBase()->HasDebrisTowerBeenCaptured);
}

TEST_F(MapDataTest, OwnersShowHowTheyStandToThePlayerOnceTheyAreKnown) {
  // The owner is named before anything is known of him, so the tile counts as empty for now.
  Tell({Packed(5, 5, 0, 3)});
  EXPECT_EQ(At(5, 5).OccupiedBy, TileStates::Empty);
  struct Case {
    std::string owners, players;  // who subjugates them
    TileStates expected;
  } cases[] = {{"", "", TileStates::Enemy},
               {"1", "", TileStates::MyVassal},
               {"7", "", TileStates::OtherConquerorsVassal},
               {"", "9", TileStates::MyConqueror},
               {"7", "7", TileStates::EnemyPlayerMyConqueror}};
  for (const Case& c : cases) {
    // The tile isn't sent again; new player data alone must change how it stands. Both players are
    // sent for each case, so that nothing is left from the case before.
    server.Push(Server::UpdatePlayerData{
        .players = {{.playerId = "9", .subjugator = Server::Subjugator{c.owners, true}},
                    {.playerId = "1", .subjugator = Server::Subjugator{c.players, true}}}});
    EXPECT_EQ(At(5, 5).OccupiedBy, c.expected) << c.owners << "/" << c.players;
  }
}

TEST_F(MapDataTest, AnAllysLandChangesSidesWithHim) {
  Tell({Packed(5, 5, 0, 3)});
  server.Push(Server::UpdatePlayerData{
      .players = {{.playerId = "9"}, {.playerId = "1", .allianceId = "a"}}});
  server.Push(Server::AllianceInfo{
      .alliance = Server::Alliance{.allianceId = "a", .members = {{.playerId = "1"}}}});
  EXPECT_EQ(At(5, 5).OccupiedBy, TileStates::Enemy);
  // The membership alone has to change the tile, as no map data follow.
  server.Push(
      Server::AllianceMemberUpdate{.allianceId = "a", .membersUpdated = {{.playerId = "9"}}});
  EXPECT_EQ(At(5, 5).OccupiedBy, TileStates::AlliedPlayerMatch);
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a", .membersRemoved = {"9"}});
  EXPECT_EQ(At(5, 5).OccupiedBy, TileStates::Enemy);
}

/// The map's views hold copies, which they build anew where Tile::AreTilesDifferent says so.
TEST_F(MapDataTest, ViewsHearWhereSomethingShowsOtherwise) {
  const std::vector<std::int32_t> land = {Packed(5, 5, 0, 3), Packed(6, 5, 0), Packed(8, 5, 0)};
  std::map<int, Ref<Tile>> views;  // by their column
  // Compares each copy with the current tile and then renews it, so every call reports only what
  // has changed since the call before.
  auto outdated = [&] {
    std::vector<int> columns;
    for (auto& [x, view] : views) {
      Tile& tile = *MapData::MainTileContainer().GetTile(x, 5);
      if (Tile::AreTilesDifferent(*view, tile)) columns.push_back(x);
      view = New<Tile>(tile);
    }
    return columns;
  };
  Tell(land);
  for (int x : {5, 6, 8}) views[x] = New<Tile>(At(x, 5));
  // The result is dropped: this call just settles the copies before the counting begins.
  outdated();
  Tell(land);
  EXPECT_THAT(outdated(), ElementsAre()) << "nothing is new";

  changed.clear();
  server.Push(Server::UpdatePlayerData{.players = {{.playerId = "9"}}});
  EXPECT_THAT(changed, ElementsAre(Grid::Region(4, 6, 4, 6))) << "the owner is known";
  // Cell 6 is listed although its own data are the same, because its neighbour 5 now shows an
  // owner. Cell 8 has no tile beside it yet.
  EXPECT_THAT(outdated(), ElementsAre(5, 6));
  Tell({Packed(8, 5, 1)});
  EXPECT_THAT(outdated(), ElementsAre(8));
  // Cell 7 has no copy in the views, so only its neighbours are reported.
  Tell({Packed(7, 5, 0)});
  EXPECT_THAT(outdated(), ElementsAre(6, 8)) << "a tile between them has come";
}

TEST_F(MapDataTest, RememberOnTheDeviceWhetherLinkedLandShows) {
  EXPECT_TRUE(MapData::ShowLinkedLand());
  MapData::SetShowLinkedLand(false);
  // The choice belongs to the device and not to the session, so neither the session's end nor
  // loading the store anew may bring back the default.
  SessionEvents::_onShutdown();
  EXPECT_FALSE(MapData::ShowLinkedLand());
  PropertyStore::Reset();
  PropertyStore::Load();
  EXPECT_FALSE(MapData::ShowLinkedLand());
}

TEST_F(MapDataTest, FieldsRecoverByTheServersClock) {
  const DateTime start = DateTime::Of(2030, 1, 1);
  // Half of the maximum comes back per hour: 500 of 1000 makes 5 in 36 seconds, and a boost of 500
  // makes it 750 of 1500, so 100 becomes 850. The value stops at the maximum, a clock that runs
  // back takes nothing away, and an unknown value, -1, stays unknown.
  struct Case {
    int told;
    double seconds;
    int boost;
    Tile::HitPoints expected;
  } cases[] = {{100, 36, -1, {105, 1000}},  {100, 7200, -1, {1000, 1000}},
               {-1, 7200, -1, {-1, 1000}},  {100, 3600, 500, {850, 1500}},
               {100, -60, -1, {100, 1000}}, {5000, 0, 0, {1000, 1000}}};
  for (const Case& c : cases) {
    DateTime::SetUtcNow(start);
    const DateTime told = ServerTime::CurrentTime();
    // Only the clock moves on; the moment at which the value was told stays where it was.
    DateTime::SetUtcNow(start + TimeSpan::FromSeconds(c.seconds));
    EXPECT_EQ(Tile::GenerateFieldHP(c.told, told, Entities::None, 0, c.boost), c.expected)
        << c.told << " after " << c.seconds;
  }
}

TEST_F(MapDataTest, SettingsThatAreMissingStayAsTheyWere) {
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::ChunkSize, .value = "0"},
                         {.type = GlobalSettings::TerrainIndexMax, .value = "20"}}});
  EXPECT_EQ(Grid::ChunkSize(), 16);
  // A chunk size of 0 is ignored, while the new terrain count is taken: 48 * 48 * 20 = 46080.
  EXPECT_EQ(Grid::playerIndexMult, 46080);
}

}  // namespace
