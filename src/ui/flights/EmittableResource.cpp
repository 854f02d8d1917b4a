/*
 * Tells where on the screen, how large and with which picture an icon of a resource sets out, and
 * hands such sources to the ResourceAttractionManager. Queue collects them below its object; the
 * manager then asks each for its position, size and sprite, which the variants for a fixed
 * resource and for the city override in part.
 */
#include "ui/flights/EmittableResource.h"

#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "engine/world/Camera.h"
#include "enums/Resources.h"
#include "ui/flights/ResourceAttractionManager.h"

MEMBERS(EmittableResource, EmitterResourceAmount)
MEMBERS(QueueEmittableResources, Queue)

Vector2 EmittableResource::EmitterPosition() const {
  return Canvas::ScreenPoint(*this, GetTransform().Position());
}

Vector2 EmittableResource::EmitterSize() const { return RectTransform::Of(*this).Size(); }

Handle<Sprite> EmittableResource::GetSprite() const {
  const Handle<Image> image = Object().Get<Image>();
  return image ? *image->sprite : nullptr;
}

void QueueEmittableResources::Queue() {
  if (!ResourceAttractionManager::Instance) return;
  for (const Handle<EmittableResource>& one : Object().GetAllInChildren<EmittableResource>()) {
    // The default value stands for no type, and such a source is passed over.
    if (one->EmitterResourceAmount->Type != Resources())
      ResourceAttractionManager::Instance->QueueEmission(*one);
  }
}

namespace {

/// Always the same resource, however much there is of it.
class SpecificEmittableResource : public EmittableResource {
 public:
  Resources resourceType = Resources::Wood;

 protected:
  // The amount can be 0 because the flight reads only the type.
  void OnEnable() override { EmitterResourceAmount = ResourceAmount(resourceType, 0); }
};
MEMBERS(SpecificEmittableResource, resourceType)

/// Stands in the city.
class WorldSpaceEmittableResource : public EmittableResource {
 public:
  Vector2 overrideSize;

  Vector2 EmitterPosition() const override {
    // The city is seen through its own camera, so a place in it has to be projected by that one;
    // without it the position is worked out as for a widget.
    const Handle<SceneObject> camera = Scenes::FindByTag("City Camera");
    if (!camera) return EmittableResource::EmitterPosition();
    return camera->Get<Camera>()->WorldToScreen(GetTransform().Position()).XY();
  }
  Vector2 EmitterSize() const override {
    // A size of zero means that none was set, and the size of the widget itself applies.
    return overrideSize == Vector2() ? EmittableResource::EmitterSize() : overrideSize;
  }
};
MEMBERS(WorldSpaceEmittableResource, overrideSize)

}  // namespace
