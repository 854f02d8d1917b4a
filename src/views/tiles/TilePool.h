#pragma once

#include <array>
#include <map>

#include "core/MonoSingleton.h"
#include "core/scenes/GameObjectPool.h"
#include "engine/world/Material.h"
#include "views/tiles/TileEdges.h"
#include "views/tiles/TileLayouts.h"

class PooledTile;
class SimpleTileView;
class Sprite;
class SpriteRenderer;
enum class Terrains : std::int32_t;

/// Marks what came from the pool, so that it finds its way back.
class PooledPart : public Component {
 public:
  Handle<const SceneObject> copyOf;
  /// Somebody has given it other layers or places: before its next use it gets its own again.
  bool wasMoved = false;
};

/// Makes what the map shows of tiles, and keeps it from one use to the next: sprites put together
/// by their layouts, effects, whole templates, and whatever else stands on tiles.
///
/// What can't be found is none: there is nothing to draw then.
class TilePool : public MonoSingleton<TilePool> {
 public:
  /// What things are, for those who want to know how many there are.
  enum class Kind { Tiles, TileData, Particles, Prefabs, Overlays };

  Handle<PooledTile> baseSpritePrefab;
  Handle<SimpleTileView> baseTileDataPrefab;
  /// Of all land that the player may take, and of all other: whoever darkens one changes the map.
  Material capturableMaterial, nonCapturableMaterial;
  /// How many copies there are from the beginning.
  struct Prewarm {
    int Tiles = 0, TileData = 0, PrefabBuildings = 0, ParticleSystems = 0;
  };
  Prewarm HighEnd{2000, 500, 6, 4}, Standard{1000, 500, 6, 0};

  // How things look; null for what has no layout.
  /// `light` are the corners at which the ground is lighter: it may have pictures for these.
  const TileLayout* FindGround(int subType, int degradationLevel, Edges light = {});
  /// Where there is no picture with these edges, the next simpler one.
  const TileLayout* FindTopper(Terrains terrain, int subType, int degradationLevel,
                               Edges matchingEdges);
  /// That of the level or of the next lower one that there is, else of the other version.
  const TileLayout* FindBuilding(Entities type, int level, int subType, bool alternateVersion);

  /// The map draws all that lies as one ground, and takes the rest from here.
  enum class Parts { All, Standing };
  // All of these are asked with the parent of what they make. `capturable` shows it as land that
  // the player may take.
  Handle<SceneObject> GetMapBase(std::int32_t id, Handle<Transform> parent, bool capturable);
  Handle<SceneObject> GetMapTopper(Terrains terrain, int subType, int degradationLevel,
                                   Edges matchingEdges, Handle<Transform> parent, bool capturable,
                                   Parts parts = Parts::All);
  Handle<SceneObject> GetMapBuilding(Entities type, int level, int subType, bool alternateVersion,
                                     Handle<Transform> parent, bool capturable,
                                     Parts parts = Parts::All);
  /// It begins at a moment of its own, so that equal ones don't pulse in step.
  Handle<SceneObject> GetParticleSystem(std::int32_t id, Handle<Transform> parent);

  /// The root of what is shown of a tile.
  SimpleTileView& GetSimpleTileView(Transform& parent, Vector3 localPosition, Quaternion rotation);
  void DisposeOfTileView(SimpleTileView& view);
  /// Takes back all that hangs below an object; what is not from here is destroyed.
  void DisposeOfPooledData(SceneObject& tile);

  /// A copy of any template, to be given back with its tile or by GiveBack.
  SceneObject& Take(Kind kind, const SceneObject& prefab, Handle<Transform> parent, int prewarm);
  void GiveBack(SceneObject& part);
  /// With all that hangs below it.
  void GiveBackWhole(SceneObject& part);

  /// Makes as many free ones as there are from the beginning: for a map that is about to open.
  void Fill();
  /// Destroys the free ones.
  void CleanPools();
  /// How many there are of everything, and how many of them are in use.
  std::string GetDebugString() const;

  /// None for -1, and for a picture that isn't there yet.
  Handle<Sprite> GetSprite(std::int32_t id);

 protected:
  void OnCreate() override;

 private:
  friend class PooledTile;
  struct Pool {
    Kind kind;
    Handle<const SceneObject> prefab;
    GameObjectPool copies;
  };

  void ForgetAssets();
  const SerialisedTileInfo& Layouts();
  Pool* Find(const SceneObject* prefab);
  Pool& PoolOf(Kind kind, const SceneObject& prefab, int prewarm);
  const Prewarm& Sizes() const;
  PooledTile& DrawFromPool(Handle<Transform> parent);
  template <class Look>
  const TileLayout* Remember(std::int32_t type, int subType, int level, int edges, Look look);
  Handle<SceneObject> Show(const TileLayout* layout, Handle<Transform> parent, bool capturable,
                           Parts parts = Parts::All);
  Handle<SceneObject> ShowPrefab(std::int32_t id, Handle<Transform> parent, bool capturable);
  void AddParticles(const ParticleLayout& layout, Transform& parent);
  void SetTileMaterial(SpriteRenderer& renderer, bool capturable, bool allowOffsetting);

  Handle<Transform> free_;  // inactive
  std::vector<Transform*> spareParts_;  // keeps its memory: dragging the map allocates nothing
  std::vector<std::unique_ptr<Pool>> pools_;
  std::optional<Handle<SerialisedTileInfo>> layouts_;         // once somebody needs them
  std::unordered_map<std::int32_t, Handle<Sprite>> sprites_;  // also those that aren't there
  /// What was found for a type and its numbers: to put names together takes too long.
  std::map<std::array<std::int32_t, 4>, const TileLayout*> found_;
};
