/*
 * Checks how the pool picks pictures and templates for toppers, bases and buildings, and how it
 * gets its objects back. The fixture writes a small set of layouts, loads a scene with the pool in
 * it and hangs what it asks for below one tile object. The sorting orders in the layouts all
 * differ where it matters, so a test can tell by the number which entry was used. Disposal, the
 * memory of missing pictures and the counts in the debug string are followed through the same
 * pool.
 */
#include "views/tiles/TilePool.h"

#include <gmock/gmock.h>

#include "assets/BundleDownload.h"
#include "assets/BundleRegistry.h"
#include "engine/language/CRCUtils.h"
#include "engine/particles/ParticleSystem.h"
#include "enums/Entities.h"
#include "enums/Terrains.h"
#include "support/WidgetTest.h"
#include "views/tiles/PooledTile.h"

namespace {

using testing::HasSubstr;

constexpr const char* kDrawing =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"></svg>)";

/// The pool of the game, with layouts of its own.
class TilePoolTest : public WidgetTest {
 protected:
  // The files have to be written before Load, since the pool comes with the scene and reads them
  // from there on.
  TilePoolTest() {
    WriteContent("pictures/stone.svg", kDrawing);
    WriteContent("templates/sparks.json",
                 R"({"name": "sparks", "components": {"ParticleSystem": {}}})");
    WriteContent("templates/Castle-1-0.json",
                 R"({"name": "Castle", "components": {"BuildingValidator": {}},
      "children": [{"name": "wall", "components": {"SpriteRenderer": {"sortingOrder": 7}}}]})");
    // Castle is listed under NonSerialisedEntityTypes and has no entry in MapBuildings, so its
    // looks come from the template written above. The entries "all that lies" and "all that
    // stands" carry a layer but no picture.
    WriteContent("tile_layouts/SerialisedTileInfo.json", R"({
      "NonSerialisedEntityTypes": ["Castle"],
      "MapBases": {"Base-0": {"Sprite": "stone", "Position": [1, 2, 3]}},
      "MapToppers": {
        "all that lies": {"Layer": "Ground"},
        "Water-0-7": {"Sprite": "stone", "OrderInLayer": 2},
        "Water-0": {"Sprite": "stone", "OrderInLayer": 4},
        "Water-2": {"Sprite": "stone", "OrderInLayer": 6}},
      "MapBuildings": {
        "all that stands": {"Layer": "Things", "OrderInLayer": 4},
        "Tower-1-0": "stone", "Tower-3-0_alt": "stone",
        "Ruin-0-0": {"Particles": [{"ParticleObject": "sparks"}, {"ParticleObject": "dust"}],
          "SpriteDetails": [{"Sprite": "stone", "OrderInLayer": -3},
                            {"Sprite": "stone", "OrderInLayer": 8, "DisableMaterialOffsetting": true,
                             "IgnoreCapturableMaterial": true},
                            {"Sprite": "stone", "FeatureRequired": "HighEndMapView"}]}}})");
    WriteContent("scenes/map.json", R"({"objects": [{"template": "pool_of_tiles"}]})");
    EXPECT_EQ(Load("map"), "");
    pool = TilePool::Instance.get();
    tile = &SceneObject::New("tile");
  }

  /// The looks that were found, by their order in the layouts; -1 for none.
  int Topper(int subType, int edges, Terrains terrain = Terrains::Water) {
    // The order identifies the entry: 2, 4 and 6 belong to Water-0-7, Water-0 and Water-2.
    const auto found =
        pool->GetMapTopper(terrain, subType, 0, Edges(edges), tile->GetTransform(), false);
    return found ? found->Get<SpriteRenderer>()->sortingOrder : -1;
  }
  Handle<SceneObject> Building(Entities type, int level, bool alternate = false,
                               bool capturable = false) {
    return pool->GetMapBuilding(type, level, 0, alternate, tile->GetTransform(), capturable);
  }
  // The list includes the renderer of the building itself, if it has one, even when that is
  // disabled.
  static std::vector<int> Orders(const SceneObject& building) {
    std::vector<int> orders;
    for (const auto& sprite : building.GetAllInChildren<SpriteRenderer>()) {
      orders.push_back(sprite->sortingOrder);
    }
    return orders;
  }

  TilePool* pool;
  SceneObject* tile;
};

TEST_F(TilePoolTest, WhatHasNoPictureOfItsOwnTakesTheNextSimplerOne) {
  // Edges 7 match Water-0-7. In 7 + 32 the corner 32 has no sides beside it and is dropped, so
  // that again gives 7. Edges 5 have no entry and fall back to Water-0, subtype 2 with edge 1
  // falls back to Water-2, and the unknown subtype 9 ends at Water-0.
  struct {
    int subType, edges, found;
  } cases[] = {{0, 7, 2}, {0, 7 + 32, 2}, {0, 5, 4}, {2, 1, 6}, {9, 1, 4}};
  for (const auto& c : cases) {
    EXPECT_EQ(Topper(c.subType, c.edges), c.found) << c.subType << ", " << c.edges;
  }
  // No terrain is a normal case and stays silent, whereas Lava, for which the layouts have
  // nothing, is reported with its name and subtype.
  EXPECT_EQ(Topper(0, 0, Terrains::None), -1);
  EXPECT_TRUE(logged.empty());
  EXPECT_EQ(Topper(1, 0, Terrains::Lava), -1);
  EXPECT_THAT(logged.back(), HasSubstr("No suitable default found.Lava1"));

  EXPECT_FALSE(Building(Entities::Tower, 0));
  // Level 1 has its own entry, 2 takes that of a lower level, and 9 is served although the highest
  // entry is level 3. Level 0 has nothing at or below it.
  for (int level : {1, 2, 9}) EXPECT_TRUE(Building(Entities::Tower, level)) << level;
  EXPECT_FALSE(Building(Entities::None, 1));
}

TEST_F(TilePoolTest, ABuildingStandsAsItsLayoutSays) {
  const Handle<SceneObject> ruin = Building(Entities::Ruin, 3, false, true);
  ASSERT_TRUE(ruin);
  EXPECT_EQ(ruin->GetTransform().Parent(), &tile->GetTransform());
  EXPECT_FALSE(ruin->Get<SpriteRenderer>()->Enabled()) << "it has no sprite of its own";
  // The capturable ruin has 5 and -1 where the other one below has 4 and -2, one order higher. The
  // sprite with DisableMaterialOffsetting stays at 8 in both.
  EXPECT_EQ(Orders(*ruin), (std::vector{5, -1, 8})) << "but for what this device can't show";
  // Only "sparks" has a template. "dust" is reported and left out, and the building is still made.
  EXPECT_EQ(ruin->GetAllInChildren<ParticleSystem>().size(), 1u);
  EXPECT_THAT(logged.back(), HasSubstr("Particle system"));
  const Handle<SceneObject> other = Building(Entities::Ruin, 3);
  EXPECT_EQ(Orders(*other), (std::vector{4, -2, 8}));
  const auto sprites = other->GetAllInChildren<SpriteRenderer>();
  EXPECT_EQ(sprites[1]->sharedMaterial, &pool->nonCapturableMaterial);
  // This sprite has IgnoreCapturableMaterial, so it keeps the capturable material on a building
  // that isn't capturable.
  EXPECT_EQ(sprites[2]->sharedMaterial, &pool->capturableMaterial);
  EXPECT_EQ(Orders(*Building(Entities::Castle, 4, false, true)), std::vector{7});
  // The template says 7, which holds for the capturable castle; the other one is moved down by
  // one.
  EXPECT_EQ(Orders(*Building(Entities::Castle, 4)), std::vector{6}) << "from a template";
}

TEST_F(TilePoolTest, EverythingFindsItsWayBack) {
  std::string counts;
  for (int round = 0; round < 3; ++round) {
    SimpleTileView& view = pool->GetSimpleTileView(tile->GetTransform(), {1, 0, 2}, {});
    const auto ground =
        pool->GetMapBase(CRCUtils::GenerateInt("Base-0"), view.GetTransform(), false);
    EXPECT_EQ(ground->GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
    for (Entities type : {Entities::Ruin, Entities::Castle}) {
      pool->GetMapBuilding(type, 1, 0, false, ground->GetTransform(), false);
    }
    // This object doesn't come from the pool. Disposal must still remove it from below the ground,
    // or it would turn up again with the next user of that object.
    SceneObject::New("somebody else's", ground->GetTransform());
    // The first round fills the pools. Later rounds have to live on what was given back, so their
    // counts stay the same.
    if (round == 0) counts = pool->GetDebugString();
    EXPECT_EQ(pool->GetDebugString(), counts) << "nothing is made twice";
    pool->DisposeOfTileView(view);
    // Children are counted after a frame has passed, when the disposal has taken full effect.
    Frames(1);
    EXPECT_EQ(tile->GetTransform().ChildCount(), 0);
  }
  EXPECT_THAT(counts, HasSubstr("Tile pool 4 / 4 Tile data pool 1 / 1\nParticles:  sparks: 1 / 1"));
  EXPECT_FALSE(Search("somebody else's", SceneObject::Inactive::Included));
  pool->CleanPools();
  EXPECT_THAT(pool->GetDebugString(), HasSubstr("Tile pool 0 / 0"));
}

TEST_F(TilePoolTest, APictureThatWasMissingIsFoundAfterItsDownload) {
  const std::int32_t id = CRCUtils::GenerateInt("late");
  // The id -1 means no picture and is no error, so nothing is logged.
  EXPECT_FALSE(pool->GetSprite(-1));
  EXPECT_TRUE(logged.empty());
  EXPECT_FALSE(pool->GetSprite(id));
  // The miss is remembered: asking again gives nothing and adds no message.
  EXPECT_FALSE(pool->GetSprite(id));
  EXPECT_EQ(logged.size(), 1u) << "nobody looks again before that";
  WriteContent("pictures/late.svg", kDrawing);
  BundleRegistry::GenerateAssetLookup();
  // The new picture is entered in the asset lookup first and the end of a download announced
  // second. After that the remembered miss no longer holds.
  BundleDownload::_onDownloadComplete();
  EXPECT_TRUE(pool->GetSprite(id));
}

}  // namespace
