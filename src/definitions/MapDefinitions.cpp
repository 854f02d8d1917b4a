/*
 * Converts terrain and tile records: asset ids, effects per level, loot order and colours.
 */
#include "definitions/MapDefinitions.h"

#include "engine/language/StableSort.h"
#include "enums/ImageTypes.h"

Colour definitions::ToColour(const OptionalRecord<Server::Color>& rgb) {
  if (!rgb) return {};
  // Channels of 0 to 255 become 0 to 1, so 51 gives 0.2.
  return {float(rgb->r) / 255, float(rgb->g) / 255, float(rgb->b) / 255, 1};
}

TerrainDefinition::TerrainDefinition(Server::TerrainDefinition record)
    : Definition(std::move(record)), sceneCrc(Images[ImageTypes::Prefab]), Loot(std::move(loot)) {
  // sceneCrc took this id in the initialiser list; removing the entry any earlier would lose it.
  Images.Remove(ImageTypes::Prefab);
  for (Server::TerrainLevel& level : levels) {
    Levels.push_back(definitions::MakeAll<EffectDefinition>(std::move(level.effects)));
  }
  StableSort(Loot, [](const Server::Loot& a, const Server::Loot& b) {
    return a.lootImportance < b.lootImportance;
  });
}

TileStateDefinition::TileStateDefinition(Server::TileStates record)
    : color(definitions::ToColour(record.rgb)) {}
