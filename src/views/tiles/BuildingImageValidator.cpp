/*
 * Derives a building picture's name and asset id from the building's type alone, and loads the
 * picture by that id.
 */
#include "views/tiles/BuildingImageValidator.h"

#include "assets/BundleRegistry.h"
#include "engine/assets/Sprite.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"
#include "enums/Entities.h"

std::string BuildingImageValidator::GetCorrectName(Entities type) {
  return EnumName(type) + "Icon-0";
}

std::int32_t BuildingImageValidator::CalculateCRC(Entities type) {
  // Goes on from the type's value, so only the part after the type's name is hashed here.
  return CRCUtils::GenerateInt("Icon-0", CRCUtils::Case::Upper, std::uint32_t(type));
}

Handle<Sprite> BuildingImageValidator::GetBuildingImage(Entities type) {
  return BundleRegistry::LoadAsset<Sprite>(CalculateCRC(type), BundleRegistry::Errors::Suppressed);
}
