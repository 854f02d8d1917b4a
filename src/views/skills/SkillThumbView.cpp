#include "views/skills/SkillThumbView.h"

#include "definitions/EntityDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/assets/Sprite.h"
#include "enums/Entities.h"
#include "enums/ImageTypes.h"
#include "model/entities/Entity.h"

MEMBERS(SkillThumbView, IsValid, IsFake, Level)
MEMBERS(SkillThumbListView)

void SkillThumbView::Refresh() {
  NetworkItemView::Refresh();
  const Ref<Entity> entity = Item() ? Item()->Entity() : nullptr;
  ValidItemSet = entity && entity->Definition();
  if (!ValidItemSet) return;
  if (const std::int32_t* thumb = entity->Definition()->Images.Find(ImageTypes::Thumb)) {
    ImageMap images;
    images.Set(ImageTypes::Thumb, *thumb);
    PopulateImages(images);
  } else {
    VNOutput::LogError(EnumName(entity->Type) + " has no thumb image");
    BindingUtils::ClearValues(Images);
  }
  IsValid = Item()->IsValid;
  IsFake = Item()->IsFake;
  Level = entity->Level;
}
