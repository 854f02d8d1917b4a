#pragma once

#include "assets/BundleContentValidator.h"
#include "engine/values/Handle.h"

enum class Entities : std::int32_t;

/// The template of a building on the map, and its name: "Tower-3-0", or "Tower-3-0_alt" for the
/// alternate version.
class BuildingValidator : public BundleContentValidator {
 public:
  Entities type{};
  int baseLevel = 0;
  int subType = 0;
  bool alternateVersion = false;

  std::string GetCorrectName() const override;
  std::int32_t CalculateCRC() const {
    return CalculateCRC(type, baseLevel, subType, alternateVersion);
  }

  /// The template's asset id.
  static std::int32_t CalculateCRC(Entities type, int baseLevel, int subType,
                                   bool alternateVersion);
  /// The template of that level or of the next lower one that there is, else of the other version.
  static Handle<BuildingValidator> GetBuildingPrefab(Entities type, int baseLevel, int subType,
                                                     bool alternateVersion);
};
