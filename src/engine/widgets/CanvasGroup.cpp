#include "engine/widgets/CanvasGroup.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(CanvasGroup, opacity, interactable, catchesTouches)

void CanvasGroup::OnEnable() { RectTransform::Of(*this).roles.group = this; }
void CanvasGroup::OnDisable() { RectTransform::Of(*this).roles.group = nullptr; }
void CanvasGroup::OnChanged(const void*) {}

bool CanvasGroup::LetUse(const Component& widget) {
  for (const Transform* at = &widget.GetTransform(); at; at = at->Parent().get()) {
    const RectTransform* rect = at->AsRect();
    if (rect && rect->roles.group && !rect->roles.group->interactable) return false;
  }
  return true;
}
