#pragma once

#include <cstdint>
#include <string>

#include "engine/values/Handle.h"

class Sprite;
enum class Entities : std::int32_t;

/// The picture of a building, and its name: "TowerIcon-0".
namespace BuildingImageValidator {

std::string GetCorrectName(Entities type);
/// The picture's asset id.
std::int32_t CalculateCRC(Entities type);
/// Missing where there is none.
Handle<Sprite> GetBuildingImage(Entities type);

}  // namespace BuildingImageValidator
