#pragma once

#include <optional>
#include <unordered_map>

#include "core/device/FeatureSupport.h"
#include "engine/content/Asset.h"
#include "engine/math/Colour.h"
#include "engine/math/Vector3.h"
#include "engine/objects/Content.h"
#include "engine/world/SortingLayer.h"

enum class Entities : std::int32_t;

/// An asset that content names, by the id under which BundleRegistry finds it.
struct AssetId {
  std::int32_t value = -1;  // none
};
template <>
struct Content<AssetId> : ContentOfValue<AssetId> {};

/// How one sprite stands on a tile, seen from its middle.
struct SpriteLayout {
  AssetId Sprite;
  Vector3 Position, Scale{1, 1, 1};
  ::Colour Colour;
  bool FlipX = false, FlipY = false;
  float Pulse = 0;  // seconds in which it fades and comes back, on the map's ground
  SortingLayer Layer;
  int OrderInLayer = 0;
  bool IgnoreCapturableMaterial = false;   // always shown as what can be captured
  bool DisableMaterialOffsetting = false;  // keeps its order, whatever its material
  std::optional<FeatureSupport::FeatureType> FeatureRequired;  // only on devices that have it

  /// Flat on the ground, as all of the layer "Ground" does.
  bool Lies() const { return Layer == SortingLayer::Named("Ground"); }
};

/// An effect on a tile.
struct ParticleLayout {
  AssetId ParticleObject;  // a template with a ParticleSystem
  Vector3 Position, Scale{1, 1, 1};
  Quaternion Rotation;
  SortingLayer Layer;
  int OrderInLayer = 0;
  std::optional<FeatureSupport::FeatureType> FeatureRequired;
};

inline bool IsSupported(const std::optional<FeatureSupport::FeatureType>& required) {
  return !required || FeatureSupport::IsFeatureSupported(*required);
}

/// The looks of a ground, a terrain or a building: a sprite, and what belongs to it.
struct TileLayout : SpriteLayout {
  std::vector<ParticleLayout> Particles;
  std::vector<SpriteLayout> SpriteDetails;
};

/// How everything looks that a tile can show (content/tile_layouts/SerialisedTileInfo.json). Names
/// are those of TerrainValidator and BuildingValidator. What follows an entry whose name begins
/// with "all" is as that says, so that a sprite is enough for most:
///
///   "MapBuildings": { "all that stands": { "Layer": "Things" }, "Tower-0-0": "tiles/tower" }
class SerialisedTileInfo : public Asset {
 public:
  using Layouts = std::unordered_map<std::int32_t, TileLayout>;  // by asset id

  /// None, and an error in the log, where the content has none.
  static Handle<SerialisedTileInfo> Load();

  /// What has a template of its own in place of a layout.
  std::vector<Entities> NonSerialisedEntityTypes;
  Layouts MapBases, MapToppers, MapBuildings;
};
