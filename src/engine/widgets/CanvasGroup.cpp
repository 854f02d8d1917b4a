/*
 * A group enters itself in the roles of its rectangle while it is enabled. Canvases find it there
 * on their way down, and the static questions here on their way up from a widget.
 */
#include "engine/widgets/CanvasGroup.h"

#include "engine/objects/Members.h"
#include "engine/widgets/Selectable.h"

MEMBERS(CanvasGroup, opacity, interactable, catchesTouches)

void CanvasGroup::OnEnable() {
  RectTransform::Of(*this).roles.group = this;
  // A group that lets its widgets be used changes nothing for them by coming or going.
  if (!interactable) ShowStates();
}

void CanvasGroup::OnDisable() {
  RectTransform::Of(*this).roles.group = nullptr;
  if (!interactable) ShowStates();
}

void CanvasGroup::ShowStates() const {
  for (const Handle<Selectable>& widget : Object().GetAllInChildren<Selectable>()) {
    widget->ShowState();
  }
}

void CanvasGroup::LetTouchesThrough(SceneObject& object) {
  const Handle<CanvasGroup> group = object.Get<CanvasGroup>();
  (group ? *group : object.Add<CanvasGroup>()).catchesTouches = false;
}

bool CanvasGroup::LetUse(const Component& widget) {
  // Starts at the widget itself, so a group on the same object counts too.
  for (const Transform* at = &widget.GetTransform(); at; at = at->Parent().get()) {
    const RectTransform* rect = at->AsRect();
    if (rect && rect->roles.group && !rect->roles.group->interactable) return false;
  }
  return true;
}

SceneObject& CanvasGroup::TouchedAt(const Component& widget) {
  for (const Transform* at = &widget.GetTransform(); at; at = at->Parent().get()) {
    const RectTransform* rect = at->AsRect();
    // The nearest group that swallows touches wins.
    if (rect && rect->roles.group && rect->roles.group->swallowsTouches) return at->Object();
  }
  return widget.Object();
}
