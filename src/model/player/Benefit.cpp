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

int Benefit::Compare(const Benefit& a, const Benefit& b) {
  if (a.Resource && b.Resource)
    return ResourceDefinition::Compare(a.Resource->Type, b.Resource->Type);
  return int(bool(a.Resource)) - int(bool(b.Resource));
}
