/*
 * Keeps a widget's pressed state and focus, and shows the state on its target and label. Pointer
 * events, enabling and a change of `interactable` lead to ShowState, which picks one state and
 * hands it to Show. That tries a picture first and falls back on a tint.
 */
#include "engine/widgets/Selectable.h"

#include "engine/input/EventSystem.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"

MEMBERS(Selectable, interactable, target, pressedSprite, disabledSprite, pressedTint, disabledTint,
        label, labelDrop, disabledLabelTint, CanBeUsed, Select)

Global<Event<const Selectable&>> Selectable::Used;

void Selectable::OnEnable() {
  BaseHookRuns<Selectable, "OnEnable">();
  if (!target) target = Object().Get<Graphic>();
  ShowState();
}

void Selectable::OnDisable() {
  BaseHookRuns<Selectable, "OnDisable">();
  // Not through ShowState: it asks CanBeUsed, which needs an active widget, and could leave the
  // disabled look behind.
  if (std::exchange(pressed_, false)) Show(State::Normal);
  if (IsSelected()) EventSystem::current->Select(nullptr);
}

void Selectable::OnChanged(const void* property) {
  BaseHookRuns<Selectable, "OnChanged">();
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
  // Without asking CanBeUsed, so that a widget disabled under the finger does not stay pressed.
  pressed_ = false;
  ShowState();
}

void Selectable::ShowState() {
  // Disabled goes before pressed.
  Show(!CanBeUsed() ? State::Disabled : pressed_ ? State::Pressed : State::Normal);
}

void Selectable::Show(State state) const {
  const bool isPressed = state == State::Pressed, isDisabled = state == State::Disabled;
  if (target) {
    // This also sets the image's sprite. Where a picture tells the state, the tint goes back to
    // the default, so that the two do not add up.
    const bool tells = ShowPicture(state);
    target->tint = tells        ? Colour{}
                   : isPressed  ? pressedTint
                   : isDisabled ? disabledTint
                                : Colour{};
  }
  if (!label) return;
  label->shift = {0, isPressed ? -labelDrop : 0};
  // Not by the label's role, which it takes up after the widget that it stands on.
  if (Handle<Graphic> text = label->Object().Get<Graphic>()) {
    text->tint = isDisabled ? disabledLabelTint : LabelTint();
  }
}

bool Selectable::ShowPicture(State state) const {
  auto* image = dynamic_cast<Image*>(target.get());
  if (!image) return false;
  // Assigned even when empty, which clears the picture of the state before; the result then sends
  // Show to the tint.
  image->stateSprite = state == State::Pressed    ? pressedSprite
                       : state == State::Disabled ? disabledSprite
                                                  : RestingSprite();
  return bool(*image->stateSprite);
}
