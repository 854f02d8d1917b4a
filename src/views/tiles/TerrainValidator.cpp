/*
 * Builds the names of terrain looks and the asset ids that belong to them. Both go through
 * GetExtensionString, whose form depends on whether the terrain can be walked on.
 */
#include "views/tiles/TerrainValidator.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "enums/Terrains.h"

MEMBERS(TerrainValidator, terrainType, subType, degradationLevel, matchingEdges)

namespace {

bool IsTraversable(Terrains terrain) {
  // The definition decides where there is one. Without it, everything but the four terrains below
  // counts as traversable.
  if (const Ref<TerrainDefinition>& definition = GameDefinitions::Terrains[terrain]) {
    return definition->traversable;
  }
  using enum Terrains;
  return terrain != Lava && terrain != DebrisLava && terrain != Water && terrain != DebrisWater;
}

}  // namespace

std::string TerrainValidator::GetExtensionString(Terrains terrain, int subType,
                                                 int degradationLevel, Edges matchingEdges) {
  // Subtype 2 at degradation 1 without edges gives "-2-1" on land. On water the same values give
  // "-2", so all degradation levels of water share one id.
  std::string extension = Format("-{0}", subType);
  if (IsTraversable(terrain)) extension += Format("-{0}", degradationLevel);
  if (matchingEdges != Edges::None) extension += Format("-{0}", int(matchingEdges));
  return extension;
}

std::string TerrainValidator::GetCorrectName() const {
  return EnumName(terrainType) +
         GetExtensionString(terrainType, subType, degradationLevel, matchingEdges);
}

std::int32_t TerrainValidator::CalculateCRC(Terrains terrain, int subType, int degradationLevel,
                                            Edges matchingEdges) {
  // A type's value is the hash of its name, from which that of the whole name goes on.
  return CRCUtils::GenerateInt(
      GetExtensionString(terrain, subType, degradationLevel, matchingEdges), CRCUtils::Case::Upper,
      std::uint32_t(terrain));
}
