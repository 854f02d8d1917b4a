/*
 * Builds the name and the asset id of a building's template from the same four values, and loads
 * the best template there is. Both share Extension, so that a name and its id can't drift apart.
 */
#include "views/tiles/BuildingValidator.h"

#include "assets/BundleRegistry.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"

MEMBERS(BuildingValidator, type, baseLevel, subType, alternateVersion)

namespace {
std::string Extension(int baseLevel, int subType, bool alternateVersion) {
  // Level 2 of subtype 1 gives "-2-1", and "-2-1_alt" for the alternate version.
  return Format("-{0}-{1}{2}", baseLevel, subType, alternateVersion ? "_alt" : "");
}
}  // namespace

std::string BuildingValidator::GetCorrectName() const {
  return EnumName(type) + Extension(baseLevel, subType, alternateVersion);
}

std::int32_t BuildingValidator::CalculateCRC(Entities type, int baseLevel, int subType,
                                             bool alternateVersion) {
  // A type's value is the hash of its name, from which that of the whole name goes on.
  return CRCUtils::GenerateInt(Extension(baseLevel, subType, alternateVersion),
                               CRCUtils::Case::Upper, std::uint32_t(type));
}

Handle<BuildingValidator> BuildingValidator::GetBuildingPrefab(Entities type, int baseLevel,
                                                               int subType, bool alternateVersion) {
  using Errors = BundleRegistry::Errors;
  // For the alternate version at level 2 this tries alternate 2, 1, 0 and then plain 2, 1, 0.
  // Failures are reported from plain 1 on; the earlier ones are an ordinary part of the search.
  return FindFirst(type, baseLevel, subType, alternateVersion,
                   [](std::int32_t id, bool isLastHope) {
                     return BundleRegistry::LoadComponentAndCache<BuildingValidator>(
                         id, isLastHope ? Errors::Reported : Errors::Suppressed);
                   });
}
