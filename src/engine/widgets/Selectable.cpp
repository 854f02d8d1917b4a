#include "engine/widgets/Selectable.h"

#include "engine/input/EventSystem.h"
#include "engine/objects/Members.h"
#include "engine/widgets/CanvasGroup.h"

MEMBERS(Selectable, interactable, target, pressedTint, disabledTint, CanBeUsed, Select)

void Selectable::OnEnable() {
  if (!target) target = Object().Get<Graphic>();
  ShowState();
}

void Selectable::OnDisable() {
  pressed_ = false;
  if (IsSelected()) EventSystem::current->Select(nullptr);
}

void Selectable::OnChanged(const void* property) {
  if (property == &interactable) ShowState();
}

bool Selectable::CanBeUsed() const {
  return interactable && ActiveAndEnabled() && CanvasGroup::LetUse(*this);
}

void Selectable::Select() {
  if (EventSystem::current) EventSystem::current->Select(Object());
}

bool Selectable::IsSelected() const {
  return EventSystem::current && EventSystem::current->Selected() == &Object();
}

void Selectable::OnPointerDown(PointerEventData& data) {
  if (!CanBeUsed()) return;
  pressed_ = true;
  ShowState();
  if (EventSystem::current) EventSystem::current->Select(Object(), &data);
}

void Selectable::OnPointerUp(PointerEventData&) {
  pressed_ = false;
  ShowState();
}

void Selectable::ShowState() {
  if (target) target->tint = !CanBeUsed() ? disabledTint : pressed_ ? pressedTint : Colour{};
}
