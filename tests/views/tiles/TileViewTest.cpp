/*
 * Checks what a tile view tells about its tile and how tiles, icons and sounds are chosen for the
 * map. A test server provides the map around the city, and tests either take its records with At
 * or make up one with Elsewhere. SetItem hands the tile to the view, which works out its
 * properties; Refresh does so again and looks for the map's current record. The later tests let
 * the view or TileSprites build objects from the shared pool, and one goes through all loaded
 * tiles to find looks that are missing.
 */
#include "views/tiles/TileView.h"

#include <gmock/gmock.h>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/world/SpriteRenderer.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/SfxTypes.h"
#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/map/MapData.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "support/GameTest.h"
#include "views/tiles/TilePool.h"
#include "views/tiles/TileSprites.h"

namespace {

/// The map around the player's city, which stands at 40, 25.
class TileViewTest : public GameTest {
 protected:
  TileViewTest() {
    EXPECT_EQ(Load("s_gui"), "");
    LoadMap(40, 25);
  }
  // Asks for the map around a place and waits until its tiles have come. The handler is added
  // before the request, so the answer can't pass unnoticed.
  static void LoadMap(int x, int y) {
    struct : Trackable {
      bool isThere = false;
    } answer;
    MapData::onTilesChanged += {&answer, [&] { answer.isThere = true; }};
    MapData::ForgetView();
    MapData::RequestCurrentMapView(x, y);
    EXPECT_TRUE(TestServer::WaitUntil([&] { return answer.isThere; }));
  }
  static Ref<Tile> At(int x, int y) { return MapData::MainTileContainer().GetTile(x, y); }
  /// A tile that the map doesn't have, for what a test makes up.
  Ref<Tile> Elsewhere(const std::function<void(Tile&)>& change) {
    auto tile = New<Tile>(*At(40, 25));
    tile->X = 300;
    tile->BuildingType = Entities::None;
    change(*tile);
    view.SetItem(tile);
    return tile;
  }

  // Member initialisers run before the constructor's body, so the view exists before the scene is
  // loaded and must survive that.
  TileView& view = SceneObject::New("view").Add<TileView>();
};

TEST_F(TileViewTest, ItTellsWhatTheTileIsAndFollowsTheMap) {
  // The view gets a copy on purpose: after Refresh it has to hold the map's own record instead.
  view.SetItem(New<Tile>(*At(40, 25)));
  EXPECT_EQ(view.Building, Entities::City);
  EXPECT_EQ(*view.OwnerId, PlayerState::me->PlayerId);
  EXPECT_EQ(view.OccupiedBy, TileStates::Mine);
  EXPECT_EQ(view.Distance, 0);
  EXPECT_FALSE(view.DemolishButtonVisible);

  const Ref<Tile> known = At(40, 25);
  known->BuildingLevel = 9;
  known->ForceRefresh = true;
  view.Refresh();
  EXPECT_EQ(view.Item(), known);
  EXPECT_EQ(view.BuildingVariant, 9);
  // The view reads the flag but must not reset it, since the map needs it too.
  EXPECT_TRUE(known->ForceRefresh) << "the map has yet to build its own view anew";

  MapData::MainTileContainer().Remove(40, 25);
  // The record now describes another place and is gone from the container. The view has to go by
  // the values it kept, so place and level stay as they were.
  known->X = 7;  // the map uses the record for another place
  view.Refresh();
  EXPECT_EQ(*view.Location, Vector2(40, 25));
  EXPECT_EQ(view.BuildingVariant, 9);
}

TEST_F(TileViewTest, TimersRunWhereThereIsAnEnd) {
  // A release whose end has passed still counts as running, while a teleport that ended a
  // millisecond ago doesn't. No end was set for a capture, so its timer is invalid.
  Elsewhere([](Tile& tile) {
    tile.ReleaseTimeEnd = 1;  // long ago
    tile.TeleportTimeEnd = ServerTime::CurrentTimeMS() - 1;
    tile.TeleportingTo = tile.IsBeingReleased = true;
  });
  EXPECT_TRUE(view.ReleaseTimerValid);
  EXPECT_FALSE(view.CaptureTimerValid);
  EXPECT_FALSE(view.TeleportTimerValid);
  EXPECT_TRUE(view.CancelReleasingLandButtonVisible);
  EXPECT_FALSE(view.ReleaseLandButtonVisible);
  EXPECT_FALSE(view.BuildButtonVisible);
  Elsewhere([](Tile& tile) {
    tile.TeleportingFrom = true;
    tile.TeleportTimeEnd = ServerTime::CurrentTimeMS() + 9000;
  });
  EXPECT_TRUE(view.TeleportTimerValid);
  EXPECT_TRUE(view.ReleaseLandButtonVisible);
  EXPECT_TRUE(view.BuildButtonVisible);
}

TEST_F(TileViewTest, LandDegradesUnderItsOwnerAndRecoversWithoutOne) {
  // Owned land at level 0 can still degrade and empty land at level 2 can still recover, so both
  // run. Owned land at level 1 and empty land at level 0 have no further to go. A resource base
  // stops the timer even on owned land at level 0.
  struct {
    TileStates owner;
    int level;
    Entities building;
    bool runs;
  } cases[] = {{TileStates::Mine, 0, Entities::None, true},
               {TileStates::Mine, 1, Entities::None, false},
               {TileStates::Empty, 2, Entities::None, true},
               {TileStates::Empty, 0, Entities::None, false},
               {TileStates::Mine, 0, Entities::ResourceBase, false}};
  for (const auto& c : cases) {
    Elsewhere([&](Tile& tile) {
      tile.OccupiedBy = c.owner;
      tile.DegradationLevel = c.level;
      tile.BuildingType = c.building;
    });
    EXPECT_EQ(view.DegradationTimerActive, c.runs) << c.level;
  }
}

TEST_F(TileViewTest, ABaseChangesWhatTheLandGives) {
  Server::EffectDefinition wood{.delta = 10};
  wood.resourceType = Resources::Wood;
  server.Push(Server::UpdateGameDefinitions{
      .terrain = {{.type = Terrains::Lava, .levels = {{.effects = {wood}}}}},
      .globalSettings = {{.type = GlobalSettings::ResourceBaseResourceBonusPercent, .value = "20"},
                         {.type = GlobalSettings::ResourceBaseGatheringWoodBonus, .value = "30"}}});
  struct {
    Entities building;
    TileStates owner;
    // The terrain gives 10 wood. On the player's resource base the bonuses of 20 and 30 percent
    // are added up before they are applied: 10 * (1 + 0.2 + 0.3) = 15. Applied one after the other
    // they would give 15.6. The other bases give 0 and a ruin leaves the 10 as it is.
    float gives;
  } cases[] = {{Entities::ResourceBase, TileStates::Mine, 15},
               {Entities::ResourceBase, TileStates::Enemy, 0},
               {Entities::City, TileStates::Mine, 0},
               {Entities::FrontierBase, TileStates::Mine, 0},
               {Entities::Ruin, TileStates::Empty, 10},
               {Entities::None, TileStates::Mine, 10}};
  for (const auto& c : cases) {
    Elsewhere([&](Tile& tile) {
      tile.Terrain = Terrains::Lava;
      tile.BuildingType = c.building;
      tile.OccupiedBy = c.owner;
    });
    // Land that gives nothing because of its building keeps the entry, with a delta of 0.
    ASSERT_EQ(view.Effects->size(), 1u);
    EXPECT_EQ(view.Effects->front().delta, c.gives) << int(c.building);
  }
  // For degraded land the list itself is empty, so a reader can't count on a first entry.
  Elsewhere([](Tile& tile) {
    tile.Terrain = Terrains::Lava;
    tile.DegradationLevel = 1;
  });
  EXPECT_TRUE(view.Effects->empty());
}

TEST_F(TileViewTest, LandBesideThePlayersOwnCanBeLinked) {
  // The flag has to be set before SetItem, which works out the adjacency.
  view.refreshAdjacency = true;
  // With the city at 40, 25, cells three steps away still touch the player's land, as 28 - 25 and
  // 40 - 37 show. The cell at row 29 is four away and doesn't.
  for (auto [x, y, isBeside] : {std::tuple(40, 28, true), {40, 29, false}, {37, 26, true}}) {
    view.SetItem(At(x, y));
    EXPECT_EQ(view.AdjacentToLinkableLand, isBeside) << x << ", " << y;
  }
}

TEST_F(TileViewTest, HitPointsGrowBetweenMessages) {
  view.predictHPRegeneration = true;
  const Ref<Tile> tile = Elsewhere([](Tile& tile) {
    tile.FieldHP = 100;
    tile.LastFieldHPUpdate = ServerTime::CurrentTime();
  });
  EXPECT_TRUE(view.ShowHPBar);
  const int before = view.FieldHP;
  // The record is changed behind the view's back, as if the last message were an hour old. Only
  // the view's own prediction can bring the higher value, since no Refresh follows.
  tile->LastFieldHPUpdate = ServerTime::CurrentTime() - TimeSpan::FromHours(1);
  // The prediction isn't made anew in each frame: 0.6 seconds are too few, and the second step
  // brings the sum to 1.2.
  Frames(1, 0.6);
  EXPECT_EQ(view.FieldHP, before);
  Frames(1, 0.6);
  EXPECT_GT(view.FieldHP, before);
  // Switching the bar off has to outlast a Refresh, although the hit points alone would show it.
  view.EnableHPBar(false);
  view.Refresh();
  EXPECT_FALSE(view.ShowHPBar);
}

TEST_F(TileViewTest, ItBuildsTheTileAndCleansUp) {
  Transform& anchor = SceneObject::New("anchor").GetTransform();
  view.tileVisualAnchor = anchor;
  // Anchor and flag must be in place before SetItem, which builds the tile at once.
  view.spawnTile = true;
  view.SetItem(At(40, 25));
  ASSERT_EQ(anchor.ChildCount(), 1);
  const Handle<SceneObject> first = anchor.Child(0).Object();
  view.Refresh();
  // The same object at the same address shows that an unchanged tile isn't built again.
  EXPECT_EQ(&anchor.Child(0).Object(), first.get()) << "nothing has changed";
  view.CleanTile();
  EXPECT_EQ(anchor.ChildCount(), 0);
}

TEST_F(TileViewTest, WhatAPageHasShownStandsOnTheMapAsBefore) {
  Transform& anchor = SceneObject::New("anchor").GetTransform();
  view.tileVisualAnchor = anchor;
  view.spawnTile = true;
  // The layer goes down to the children of the tile as well, as the check on the grandchild of the
  // anchor shows.
  view.tileObjectLayer = 5;
  view.SetItem(At(40, 25));
  EXPECT_EQ(anchor.Child(0).Child(0).Object().layer, 5);
  view.CleanTile();
  // The pool can hand out the objects that were just cleaned up. They have to come back on layer
  // 0, both parent and child, or the map would show them on the page's layer.
  const Handle<SceneObject> city = TileSprites::SpawnTile(*At(40, 25), anchor);
  EXPECT_EQ(city->layer, 0);
  EXPECT_EQ(city->GetTransform().Child(0).Object().layer, 0);
}

// A wrong name in the layouts shows nothing and says nothing.
TEST_F(TileViewTest, EverythingOnTheMapHasItsLooks) {
  // Nine views are loaded, around 8, 48 and 88 on both axes.
  for (int x = 8; x < 100; x += 40) {
    for (int y = 8; y < 100; y += 40) LoadMap(x, y);
  }
  // Messages from loading are dropped, so the last check is about showing the tiles alone.
  logged.clear();
  SceneObject& root = SceneObject::New("map");
  int shown = 0;
  for (const auto& [key, tile] : MapData::MainTileContainer().TileDictionary()) {
    // The text is made only when a check fails, because the macros evaluate what is streamed to
    // them just then. The tile is captured by name of its own since a structured binding can't be
    // captured directly in every language version.
    const auto name = [&, tile = tile] {
      const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile->Terrain];
      return definitions::GetString(terrain->Labels, LabelTypes::Name) +
             Format(" {0}, {1} {2}-{3} at {4}, {5}", tile->TerrainSubType,
                    EnumName(tile->BuildingType), tile->BuildingLevel, tile->BuildingSubType,
                    tile->X, tile->Y);
    };
    const Handle<SceneObject> ground = TileSprites::SpawnTile(*tile, root.GetTransform());
    ASSERT_TRUE(ground) << name();
    // Only a tile with neither building nor real terrain may come without a child.
    const bool isBare = tile->BuildingType == Entities::None &&
                        (tile->Terrain == Terrains::None || tile->Terrain == Terrains::NoneB);
    EXPECT_GE(ground->GetTransform().ChildCount(), isBare ? 0 : 1) << name();
    for (const auto& sprite : ground->GetAllInChildren<SpriteRenderer>()) {
      EXPECT_TRUE(sprite->sprite) << name();
    }
    EXPECT_TRUE(TileSprites::GetSimpleIcon(*tile)) << name();
    // Each tile goes back to the pool before the next is made, so thousands of them never stand at
    // the same time.
    TilePool::Instance->DisposeOfPooledData(root);
    ++shown;
  }
  // Without this bound the loop would also pass on an empty map.
  EXPECT_GT(shown, 5000);
  EXPECT_THAT(logged, testing::IsEmpty());
}

TEST_F(TileViewTest, IconsAndSoundsAreThoseOfTheBaseOrElseOfTheLand) {
  const auto image = [](std::int32_t crc) {
    return std::vector{Server::Image{.type = ImageTypes::Icon, .crc = crc}};
  };
  const auto sound = [](std::int32_t crc) {
    return std::vector{Server::Sfx{.type = SfxTypes::TileSelected, .crc = crc}};
  };
  const auto id = [](const char* name) { return CRCUtils::GenerateInt(name); };
  server.Push(Server::UpdateGameDefinitions{
      .terrain = {{.type = Terrains::Lava, .image = image(id("tiles/grass-0")), .sfx = sound(1)}},
      .entities = {
          {.type = Entities::Horde,
           .mapBuildings =
               {{.image = image(id("tiles/lair")),
                 .squads = {{.level = 2, .image = image(id("tiles/nest")), .sfx = sound(2)},
                            {.level = 2, .image = image(id("tiles/horde")), .sfx = sound(3)}}}}},
          {.type = Entities::RaidBoss, .mapBuildings = {{.image = image(id("tiles/lair"))}}},
          {.type = Entities::City,
           .mapBuildings = {{.level = 3, .image = image(id("tiles/city-2"))}}}}});
  // For a horde the squad of the same level decides, and of two with level 2 the later one wins.
  // Level 3 has no squad, so the land's icon is used and not the lair's. Subtype 4 of the raid
  // boss is appended to the picture's name, giving lair_4. A city of level 4 takes the entry of
  // level 3, one of level 2 has none at or below it. Where the building has no sound, the land's
  // sound 1 is used.
  struct {
    Entities type;
    int level, subType;
    const char* icon;
    int sound;
  } cases[] = {
      {Entities::Horde, 2, 0, "tiles/horde", 3},     {Entities::Horde, 3, 0, "tiles/grass-0", 1},
      {Entities::RaidBoss, 5, 4, "tiles/lair_4", 1}, {Entities::City, 4, 0, "tiles/city-2", 1},
      {Entities::City, 2, 0, "tiles/grass-0", 1},    {Entities::None, 1, 1, "tiles/grass-0", 1}};
  for (const auto& c : cases) {
    const Handle<Sprite> icon =
        TileSprites::GetSimpleTileIcon(c.type, c.level, Terrains::Lava, c.subType);
    EXPECT_EQ(icon ? icon->name : "", c.icon);
    Tile tile;
    tile.Terrain = Terrains::Lava;
    tile.BuildingType = c.type;
    tile.BuildingLevel = c.level;
    EXPECT_EQ(TileSprites::GetSfx(tile, SfxTypes::TileSelected), c.sound) << c.icon;
  }
  // This terrain gets no icon; the one of Terrains::Lava isn't lent to it.
  EXPECT_FALSE(TileSprites::GetSimpleTileIcon(Entities::None, 1, Terrains::DebrisLava, 1));
}

}  // namespace
