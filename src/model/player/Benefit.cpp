/*
 * Fills in reward lines that are no resource and gives the order for lists that mix both kinds.
 */
#include "model/player/Benefit.h"

#include "definitions/ResourceDefinitions.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"

Benefit::Benefit(std::int32_t icon, Strings title, Strings description) {
  Labels.Set(LabelTypes::Name, title);
  Labels.Set(LabelTypes::Description, description);
  Images.Set(ImageTypes::Main, icon);
  Images.Set(ImageTypes::Icon, icon);
}

int Benefit::CompareTo(const Benefit* other) const {
  if (Resource && other->Resource)
    return ResourceDefinition::Compare(Resource->Type, other->Resource->Type);
  // At most one of them is a resource here: 0 - 1 = -1 puts this one first, and two without a
  // resource are equal.
  return int(bool(Resource)) - int(bool(other->Resource));
}
