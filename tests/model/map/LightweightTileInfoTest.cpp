/*
 * Checks the panel that tells about one map tile: what stands there, who owns it, which actions it
 * offers and how many hit points the field has. The fixture loads the map around (40, 25) first,
 * and Show then hands the panel a tile from the shared container. Hit points come by a request of
 * their own, so they are -1 until its answer is there.
 */
#include "model/map/LightweightTileInfo.h"

#include <gmock/gmock.h>

#include "enums/Entities.h"
#include "model/bases/BaseState.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "protocol/Map.h"
#include "support/GameTest.h"

namespace {

class LightweightTileInfoTest : public GameTest {
 protected:
  // The tests take tiles straight from the container, so the constructor waits until the first
  // ones have arrived.
  LightweightTileInfoTest() {
    MapData::onTilesChanged += {kNoOwner, [this] { ++changes; }};
    MapData::RequestCurrentMapView(40, 25);
    EXPECT_TRUE(TestServer::WaitUntil([&] { return changes > 0; }));
  }
  void Show(int x, int y) { info.RefreshTileView(MapData::MainTileContainer().GetTile(x, y)); }

  int changes = 0;
  LightweightTileInfo& info = SceneObject::New("info").Add<LightweightTileInfo>();
};

TEST_F(LightweightTileInfoTest, TellsWhatStandsThereAndWhatThePlayerMayDo) {
  struct Case {
    int x, y;
    TileInfoType type;
    const char* owner;
    bool isAttackable, isReinforcable, showsReignCost;
  } cases[] = {{40, 25, TileInfoType::Building, "1", false, true, false},
               {47, 30, TileInfoType::Building, "1", false, true, true},
               {42, 25, TileInfoType::Land, "1", false, true, true},
               {44, 34, TileInfoType::VirtualObjective, "", true, false, false},
               {20, 40, TileInfoType::Land, "", true, false, true},
               {36, 20, TileInfoType::Ark, "1", false, true, true}};
  for (const Case& c : cases) {
    Show(c.x, c.y);
    const std::string at = ToText(IntVector2{c.x, c.y});
    EXPECT_EQ(info.CurrentTileInfoType, c.type) << at;
    // Land without an owner leaves the panel's player empty, which the table writes as "".
    EXPECT_EQ(*info.Player ? (*info.Player)->PlayerId : "", c.owner) << at;
    EXPECT_EQ(info.Attackable, c.isAttackable) << at;
    EXPECT_EQ(info.Reinforcable, c.isReinforcable) << at;
    EXPECT_EQ(info.ShowReignCost, c.showsReignCost) << at;
  }
  // The tile is altered directly in the container, so the panel has to be shown it again.
  MapData::MainTileContainer().GetTile(42, 25)->BuildingType = Entities::Scaffold;
  Show(42, 25);
  EXPECT_FALSE(info.Attackable) << "he has just begun to build there";
}

TEST_F(LightweightTileInfoTest, ShowsHitPointsOnceTheServerHasToldThem) {
  Show(21, 42);
  EXPECT_EQ(info.ActiveHitPointValue, -1);
  info.RequestDetailedTileInfo();
  // The flag is set at once and falls with the answer, which makes it the sign to wait for.
  EXPECT_TRUE(info.NetworkBusy);
  EXPECT_TRUE(TestServer::WaitUntil([&] { return !info.NetworkBusy; }));
  Frames(2, 1);
  EXPECT_EQ(info.ActiveHitPointValue, 1000);

  // The land comes anew, as after a change nearby, without such details.
  bool isNew = false;
  // Other answers may arrive too; the one for this single cell is known by its right edge, 21, and
  // the flag stays set once it has been seen.
  MapData::onMapResponse += {kNoOwner, [&](const Server::RegionResponse& response) {
                               isNew = isNew || response.mapRegion->xMax == 21;
                             }};
  MapData::RequestRegionMapData(Grid::Region(21, 42));
  EXPECT_TRUE(TestServer::WaitUntil([&] { return isNew; }));
  EXPECT_EQ(info.ActiveHitPointValue, 1000);
  EXPECT_TRUE(TestServer::WaitUntil([&] { return (*info.Tile)->FieldHP == 1000; }));
  Show(44, 34);
  EXPECT_EQ(info.ActiveHitPointValue, -1);  // those were the other tile's
  Frames(2, 1);
  EXPECT_EQ(info.ActiveHitPointValue, -1);
  // Switching the panel off also lets go of its tile.
  info.SetEnabled(false);
  EXPECT_FALSE(*info.Tile);
}

// What is not there can't be shown: the panel stays as it is.
TEST_F(LightweightTileInfoTest, CopesWithTilesThatAreGone) {
  // The panel has no tile yet, and the event must do no harm then.
  MapData::onTilesChanged(Grid::Region(0, 99, 0, 99));
  Show(44, 34);
  TileContainer& map = MapData::MainTileContainer();
  map.Remove(44, 34);
  map.AddTile(0, 0);  // the record may be that of another cell now
  MapData::onTilesChanged(Grid::Region(0, 99, 0, 99));
  EXPECT_EQ((*info.Tile)->Location, Vector2(44, 34));
  EXPECT_EQ((*info.Tile)->BuildingType, Entities::Ruin);
}

}  // namespace
