#pragma once

#include "engine/widgets/InputField.h"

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
