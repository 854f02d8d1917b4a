#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"

namespace {

/// A text input that tells a submitted text from one that the player left alone.
class InputFieldExtended : public InputField {
 public:
  SceneEvent<> onCancel;
  SceneEvent<std::string> onSubmit;
  /// Leaving the field cancels, whether the player touches something else or the page is hidden.
  bool blockSubmitOnDeselect = true;

  void CancelEditing();
  void OnDeselect(const PointerEventData* touch) override;

 protected:
  void OnCreate() override;

 private:
  void OnEnd(const std::string& text);

  bool blockSubmit_ = false;
};

}  // namespace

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
