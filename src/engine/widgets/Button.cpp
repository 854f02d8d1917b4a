/*
 * Clicks and submits share one path, which ends early for unusable buttons.
 */
#include "engine/widgets/Button.h"

#include "engine/objects/Members.h"

MEMBERS(Button, onClick)

void Button::OnPointerClick(PointerEventData&) { OnSubmit(); }

void Button::OnSubmit() {
  if (!CanBeUsed()) return;
  Used(*this);
  onClick();
}
