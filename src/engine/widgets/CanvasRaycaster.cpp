/*
 * Finds what a touch meets by going through cameras and canvases against the order of drawing, and
 * stops at the first hit. A static initialiser hands TopmostAt to PointerEvents, so nobody has to
 * call it by name.
 */
#include "engine/widgets/CanvasRaycaster.h"

#include "engine/input/PointerEvents.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Graphic.h"
#include "engine/world/Camera.h"

MEMBERS(CanvasRaycaster)

[[maybe_unused]] static const bool kRaycasterKnown =
    (PointerEvents::topmostAt = &CanvasRaycaster::TopmostAt, true);

Handle<SceneObject> CanvasRaycaster::TopmostAt(Vector2 screenPoint) {
  std::vector<Drawable*> canvases;
  for (const CanvasRaycaster* raycaster : All()) {
    if (Handle<Canvas> canvas = raycaster->Object().Get<Canvas>()) canvases.push_back(canvas.get());
  }
  // What was drawn last lies on top.
  std::vector<Camera*> cameras = Camera::InOrder();
  // Null stands for canvases without a camera. Added last, it comes first in the reversed loop.
  cameras.push_back(nullptr);
  for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
    // PutInOrder works on the list itself, so each camera gets a fresh copy.
    std::vector<Drawable*> shown = canvases;
    Drawable::PutInOrder(shown, *camera);
    for (auto canvas = shown.rbegin(); canvas != shown.rend(); ++canvas) {
      Handle<Graphic> found = static_cast<Canvas*>(*canvas)->GraphicAt(screenPoint);
      if (found) return CanvasGroup::TouchedAt(*found);
    }
  }
  return {};
}
