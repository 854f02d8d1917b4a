/*
 * Turns a tile's record into pooled sprites, a single list icon or a sound id. SpawnTile settles
 * the highlight once, takes the ground from TilePool and hangs the topping below it. The topping
 * is the building if the tile has one, else the terrain; FindTopping makes the same choice but
 * hands out just the layout. Icons and sounds ask the base first, through LooksOf, and fall back
 * to the terrain. No state is kept here between calls.
 */
#include "views/tiles/TileSprites.h"

#include "assets/BundleRegistry.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/ImageTypes.h"
#include "enums/Terrains.h"
#include "model/map/MapFacts.h"
#include "model/map/TileContainer.h"
#include "protocol/Map.h"
#include "views/tiles/TerrainValidator.h"
#include "views/tiles/TilePool.h"

namespace {

/// Pictures and sounds of a base, if it has any. A horde has them by the level of its squads, of
/// which the last counts.
MapBuildingDefinition LooksOf(Entities type, int level) {
  const Ref<EntityDefinition>& definition = GameDefinitions::Entities[type];
  const Ref<MapBuildingDefinition> building = definition && type != Entities::None
                                                  ? definition->GetMapBuildingAtLevel(level, true)
                                                  : nullptr;
  if (building && type != Entities::Horde) return *building;
  Server::MapBuildingDefinition looks;
  if (!building) return looks;
  // There is no break, so a later squad of the same level overwrites an earlier one: with squads
  // of levels 1, 2 and 2, level 2 gets the looks of the third. If no level matches, the looks stay
  // blank.
  for (const Server::MapBuildingSquadDefinition& squad : building->squads) {
    if (squad.level != level) continue;
    looks.image = squad.image;
    looks.sfx = squad.sfx;
  }
  return looks;
}

/// Bare land has more pictures than the server counts, so that nobody sees them come again.
int PictureOf(const Tile& tile) {
  // The remainder runs from 0 to 47, so a scatter value of 100 gives picture 4. Just the
  // coordinates go in, so spawning and FindTopping ask for the same picture.
  constexpr unsigned kBareLands = 48;
  if (tile.Terrain != Terrains::None) return tile.TerrainSubType;
  return int(Grid::Scatter(tile.X, tile.Y) % kBareLands);
}

Edges EdgesOf(const Tile& tile) {
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile.Terrain];
  // The container is dereferenced on the next line, so a tile that lies in none must end up with
  // no edges.
  const bool joins = terrain && terrain->contiguous && tile.ParentContainer;
  return joins ? TileEdges::GetMatchingEdges(tile, *tile.ParentContainer) : Edges::None;
}

}  // namespace

bool TileSprites::IsHighlighted(const Tile& tile) {
  // A default Teleports value means that no teleport is being chosen.
  const bool isChoosing = MapFacts::InTeleportType != Teleports();
  return isChoosing ? tile.CanTeleportTo : tile.DetermineIfCapturable();
}

Handle<SceneObject> TileSprites::SpawnTile(const Tile& tile, Handle<Transform> parent) {
  const bool highlighted = IsHighlighted(tile);
  const Handle<SceneObject> ground = SpawnBaseTile(tile, parent, highlighted);
  // The topping becomes a child of the ground, so giving back what hangs below the parent takes
  // both. Without ground there is nothing to hang it on, and it is left out.
  if (ground) SpawnTileTopping(tile, ground->GetTransform(), highlighted);
  return ground;
}

Handle<SceneObject> TileSprites::SpawnBaseTile(const Tile& tile, Handle<Transform> parent,
                                               bool highlighted) {
  const std::int32_t id = TerrainValidator::CalculateCRC(Terrains::Base, tile.TileBottomSubType,
                                                         tile.DegradationLevel, Edges::None);
  return TilePool::Instance->GetMapBase(id, parent, highlighted);
}

Handle<SceneObject> TileSprites::SpawnTileTopping(const Tile& tile, Handle<Transform> parent,
                                                  bool highlighted, TilePool::Parts parts) {
  TilePool& pool = *TilePool::Instance;
  if (tile.BuildingType != Entities::None) {
    return pool.GetMapBuilding(tile.BuildingType, tile.BuildingLevel, tile.BuildingSubType,
                               tile.AlternateVersion, parent, highlighted, parts);
  }
  // Such a cell has no building type of its own here, and its terrain isn't drawn either.
  if (tile.IsLargeBuilding) return {};
  return pool.GetMapTopper(tile.Terrain, PictureOf(tile), tile.DegradationLevel, EdgesOf(tile),
                           parent, highlighted, parts);
}

const TileLayout* TileSprites::FindTopping(const Tile& tile) {
  TilePool& pool = *TilePool::Instance;
  // These cases must stay in step with SpawnTileTopping, or the layout found is not the one that
  // is shown.
  if (tile.BuildingType != Entities::None) {
    return pool.FindBuilding(tile.BuildingType, tile.BuildingLevel, tile.BuildingSubType,
                             tile.AlternateVersion);
  }
  if (tile.IsLargeBuilding) return nullptr;
  return pool.FindTopper(tile.Terrain, PictureOf(tile), tile.DegradationLevel, EdgesOf(tile));
}

Handle<Sprite> TileSprites::GetSimpleTileIcon(Entities baseType, int baseLevel, Terrains terrain,
                                              int baseSubType) {
  std::int32_t icon = LooksOf(baseType, baseLevel).Images[ImageTypes::Icon];
  // An icon of 0 must stay 0: hashed with a suffix such as "_3" it would become the id of some
  // other asset.
  if (icon != 0 && baseType == Entities::RaidBoss) {  // one for each kind of them
    icon = CRCUtils::GenerateInt("_" + std::to_string(baseSubType), CRCUtils::Case::Upper,
                                 std::uint32_t(icon));
  }
  // This also catches a base whose icon can't be loaded, not just a missing base: both go on to
  // the terrain.
  if (const Handle<Sprite> found = BundleRegistry::LoadAsset<Sprite>(icon)) return found;
  const Ref<TerrainDefinition>& ground = GameDefinitions::Terrains[terrain];
  return ground ? BundleRegistry::LoadAsset<Sprite>(ground->Images[ImageTypes::Icon]) : nullptr;
}

Handle<Sprite> TileSprites::GetSimpleIcon(const Tile& tile) {
  const Server::BaseTileData* base = tile.TileBase.get();
  // For None, LooksOf returns blank looks before it reads the level, and the kind matters to raid
  // bosses alone, so both 1s are mere fillers.
  return base ? GetSimpleTileIcon(base->baseType, base->baseLevel, tile.Terrain, base->baseSubType)
              : GetSimpleTileIcon(Entities::None, 1, tile.Terrain, 1);
}

std::optional<std::int32_t> TileSprites::GetSfx(const Tile& tile, SfxTypes kind) {
  const MapBuildingDefinition building = LooksOf(tile.BuildingType, tile.BuildingLevel);
  // A sound of the building hides that of the terrain for this kind only; other kinds still fall
  // through.
  if (const std::int32_t* own = building.Sounds.Find(kind)) return *own;
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile.Terrain];
  const std::int32_t* sound = terrain ? terrain->Sounds.Find(kind) : nullptr;
  return sound ? std::optional(*sound) : std::nullopt;
}
