/*
 * Reads the looks of all tiles from JSON into maps keyed by asset id, and finds the loaded result
 * again through BundleRegistry. Names are hashed while loading, so that lookups later need only
 * numbers. Entries are read in turn, since a common one shapes those after it.
 */
#include "views/tiles/TileLayouts.h"

#include "assets/BundleRegistry.h"
#include "diagnostics/VNOutput.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"

MEMBERS(SpriteLayout, Sprite, Position, Scale, Colour, FlipX, FlipY, Pulse, Layer, OrderInLayer,
        IgnoreCapturableMaterial, DisableMaterialOffsetting, FeatureRequired)
MEMBERS(ParticleLayout, ParticleObject, Position, Scale, Rotation, Layer, OrderInLayer,
        FeatureRequired)
MEMBERS(TileLayout, Particles, SpriteDetails)
MEMBERS(SerialisedTileInfo, NonSerialisedEntityTypes, MapBases, MapToppers, MapBuildings)

template <>
void ContentOfValue<AssetId>::Load(AssetId& field, const ContentValue& value) {
  field.value = CRCUtils::GenerateInt(value.Text());
}

template <>
struct Content<SerialisedTileInfo::Layouts> : ContentOfValue<SerialisedTileInfo::Layouts> {};

template <>
void ContentOfValue<SerialisedTileInfo::Layouts>::Load(SerialisedTileInfo::Layouts& layouts,
                                                       const ContentValue& value) {
  // Holds the values of the latest "all " entry, and plain defaults before the first.
  TileLayout common;
  value.ForEach([&](const std::string& name, const ContentValue& looks) {
    const bool isCommon = name.starts_with("all ");
    // A common entry starts from the defaults and not from the one before it, so a second "all "
    // replaces the first altogether.
    TileLayout layout = isCommon ? TileLayout() : common;
    // A mere text names the sprite and leaves the rest as the common entry has it.
    looks.IsText() ? Content<AssetId>::Load(layout.Sprite, looks)
                   : Content<TileLayout>::Load(layout, looks);
    if (isCommon) {
      common = layout;
    } else {
      // The first entry of a name wins, because emplace leaves an existing key alone. Common
      // entries themselves are not stored.
      layouts.emplace(CRCUtils::GenerateInt(name), std::move(layout));
    }
  });
}

static const Assets::Kind kLayouts(typeid(SerialisedTileInfo), "tile_layouts", {".json"},
                                   [](const ContentBytes& file) {
                                     auto layouts = std::make_unique<SerialisedTileInfo>();
                                     const ContentFile content(file);
                                     Content<SerialisedTileInfo>::Load(*layouts, content.Value());
                                     return layouts;
                                   });

Handle<SerialisedTileInfo> SerialisedTileInfo::Load() {
  // The registry keeps quiet here, and the message below tells what is missing.
  const auto found = BundleRegistry::LoadAsset<SerialisedTileInfo>(
      CRCUtils::GenerateInt("SerialisedTileInfo"), BundleRegistry::Errors::Suppressed);
  if (!found) VNOutput::LogError("No serialised tile info available");
  return found;
}
