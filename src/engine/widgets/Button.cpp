#include "engine/widgets/Button.h"

#include "engine/objects/Members.h"

MEMBERS(Button, onClick)

void Button::OnPointerClick(PointerEventData&) {
  if (CanBeUsed()) onClick();
}

void Button::OnSubmit() {
  if (CanBeUsed()) onClick();
}
