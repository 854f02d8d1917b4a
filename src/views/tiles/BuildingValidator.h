#pragma once

#include "assets/BundleContentValidator.h"
#include "engine/values/Handle.h"
#include "enums/Entities.h"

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
  /// What `load` finds first: for the level and the lower ones, then for the other version. It gets
  /// an asset id, and whether the wanted version and level were in vain.
  template <class Load>
  static auto FindFirst(Entities type, int baseLevel, int subType, bool alternateVersion,
                        const Load& load) -> decltype(load(std::int32_t(), bool())) {
    if (type == Entities::None) return {};
    for (bool version : {alternateVersion, !alternateVersion}) {
      for (int level = baseLevel; level >= 0; --level) {
        const bool isLastHope = version != alternateVersion && level < baseLevel;
        if (auto found = load(CalculateCRC(type, level, subType, version), isLastHope))
          return found;
      }
    }
    return {};
  }
  /// The template of that level or of the next lower one that there is, else of the other version.
  static Handle<BuildingValidator> GetBuildingPrefab(Entities type, int baseLevel, int subType,
                                                     bool alternateVersion);
};
