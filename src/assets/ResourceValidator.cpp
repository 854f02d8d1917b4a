/*
 * Builds the asset name of a resource's icon from the name of its enum value, and hashes that name
 * into the icon's id.
 */
#include "assets/ResourceValidator.h"

#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"

MEMBERS(ResourceValidator, resourceType)

std::string ResourceValidator::CorrectName(Resources resource) {
  return "resource_" + EnumName(resource);
}

std::int32_t ResourceValidator::CalculateCRC(Resources resource) {
  return CRCUtils::GenerateInt(CorrectName(resource));
}
