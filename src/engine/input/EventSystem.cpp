/*
 * Picks one input module per update and lets it process input, and keeps the selected object.
 * Every change of module goes through Use, which also clears the selection.
 */
#include "engine/input/EventSystem.h"

#include "engine/input/InputModule.h"
#include "engine/input/PointerEvents.h"
#include "engine/objects/Members.h"

MEMBERS(EventSystem, dragThreshold)

Global<Handle<EventSystem>> EventSystem::current;

void EventSystem::OnEnable() { current = this; }

void EventSystem::OnDisable() {
  Use(nullptr);
  // Another system enabled since may have taken the place, and must keep it.
  if (current == this) current = nullptr;
}

void EventSystem::OnUpdate() {
  Handle<InputModule> next;
  for (const auto& component : Object().Components()) {
    auto* module = dynamic_cast<InputModule*>(component.get());
    if (!module || !module->ActiveAndEnabled() || !module->IsSupported()) continue;
    // The first usable module that asks for activation wins. Failing that, the present one stays
    // if still usable, otherwise the first usable one is taken.
    if (module->ShouldActivate()) {
      next = module;
      break;
    }
    if (!next || module == module_) next = module;
  }
  Use(next);
  if (module_) module_->Process();
}

void EventSystem::Use(const Handle<InputModule>& module) {
  if (module == module_) return;
  if (module_) {
    module_->Deactivate();
    Select(nullptr);
  }
  module_ = module;
}

void EventSystem::Select(Handle<SceneObject> object, const PointerEventData* touch) {
  // Those who are told can't change the selection that they are told of.
  if (selecting_ || object == selected_) return;
  selecting_ = true;
  PointerEvents::Send(selected_, &DeselectHandler::OnDeselect, touch);
  // Changed between the two messages: OnDeselect still finds the old selection, OnSelect the new
  // one.
  selected_ = object;
  PointerEvents::Send(selected_, &SelectHandler::OnSelect);
  selecting_ = false;
}

bool EventSystem::HasBeenSeen(const SceneObject& widget) const {
  // Without a module everything counts as seen.
  return !module_ || module_->HasBeenSeen(widget);
}

void EventSystem::ForgetPress(const SceneObject& changed) {
  if (module_) module_->ForgetPress(changed);
}

bool EventSystem::IsOverInterface(int finger) const {
  return module_ && module_->IsOverInterface(finger);
}
