#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "views/tiles/TilePool.h"

class Sprite;
class Tile;
enum class Entities : std::int32_t;
enum class SfxTypes : std::int32_t;
enum class Terrains : std::int32_t;

/// What a tile looks and sounds like.
namespace TileSprites {

/// Its ground, with what stands on it below that; none without a picture. While the player chooses
/// a place to teleport to, possible ones stand out, otherwise land that he may capture does.
Handle<SceneObject> SpawnTile(const Tile& tile, Handle<Transform> parent);
Handle<SceneObject> SpawnBaseTile(const Tile& tile, Handle<Transform> parent, bool highlighted);
/// The building, or else the terrain, whose picture joins with that of its neighbours.
Handle<SceneObject> SpawnTileTopping(const Tile& tile, Handle<Transform> parent, bool highlighted,
                                     TilePool::Parts parts = TilePool::Parts::All);
/// How that looks; null for what has no layout.
const TileLayout* FindTopping(const Tile& tile);
bool IsHighlighted(const Tile& tile);

/// The one picture that stands for a tile in lists: that of its base, or else of its terrain.
Handle<Sprite> GetSimpleTileIcon(Entities baseType, int baseLevel, Terrains terrain,
                                 int baseSubType);
Handle<Sprite> GetSimpleIcon(const Tile& tile);

/// The asset id of what is heard when the player does that with the tile.
std::optional<std::int32_t> GetSfx(const Tile& tile, SfxTypes kind);

}  // namespace TileSprites
