#include "ui/widgets/InputFieldExtended.h"

#include "engine/objects/Members.h"

MEMBERS(InputFieldExtended, onCancel, onSubmit, blockSubmitOnDeselect, CancelEditing)

void InputFieldExtended::OnCreate() {
  InputField::OnCreate();
  onEndEdit += {this, &InputFieldExtended::OnEnd};
}

void InputFieldExtended::OnDeselect(const PointerEventData* touch) {
  blockSubmit_ = blockSubmitOnDeselect && IsEditing();
  InputField::OnDeselect(touch);
}

void InputFieldExtended::OnEnd(const std::string& text) {
  if (std::exchange(blockSubmit_, false) || wasCancelled) {
    onCancel();
  } else {
    onSubmit(text);
  }
}

void InputFieldExtended::CancelEditing() {
  if (!IsEditing()) return onCancel();
  blockSubmit_ = true;
  EndEditing();
}
