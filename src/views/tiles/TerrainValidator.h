#pragma once

#include "assets/BundleContentValidator.h"
#include "views/tiles/TileEdges.h"

enum class Terrains : std::int32_t;

/// The looks of a terrain on the map, and their name: "Forest-2-1-5" is its second picture, once
/// degraded, beside forest in the upper and lower right. What nobody can walk on never degrades, so
/// its names leave that out: "Water-0-5".
class TerrainValidator : public BundleContentValidator {
 public:
  Terrains terrainType{};
  int subType = 0;
  int degradationLevel = 0;
  Edges matchingEdges{};

  std::string GetCorrectName() const override;

  static std::string GetExtensionString(Terrains terrain, int subType, int degradationLevel,
                                        Edges matchingEdges);
  /// The asset id.
  static std::int32_t CalculateCRC(Terrains terrain, int subType, int degradationLevel,
                                   Edges matchingEdges);
};
