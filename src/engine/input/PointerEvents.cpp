/*
 * Runs a function on each active and enabled component of an object, with each call guarded by
 * itself; sending events and searching for handlers both go through here.
 */
#include "engine/input/PointerEvents.h"

#include "engine/platform/Log.h"
#include "engine/values/TypeName.h"

// Callable from the start: until another function is set, no point has an object.
constinit PointerEvents::ObjectAt PointerEvents::topmostAt = [](Vector2) -> Handle<SceneObject> {
  return {};
};

void PointerEvents::Visit(Handle<SceneObject> object, const std::function<void(Component&)>& send) {
  if (!object) return;
  const auto& components = object->Components();
  for (std::size_t i = 0; i < components.size(); ++i) {  // handlers may add components
    Component& component = *components[i];
    if (!component.ActiveAndEnabled()) continue;
    Guarded([&] { return component.Name() + " (" + TypeName(typeid(component)) + "), event"; },
            [&] { send(component); });
  }
}
