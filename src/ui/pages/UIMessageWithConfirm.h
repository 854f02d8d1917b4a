#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/values/Callback.h"

class Text;

/// The message box of the start, before there are pages: a text and a button.
class UIMessageWithConfirm : public Component {
 public:
  Handle<Text> information;

  void SetMessage(const std::string& message, Callback<void()> whenConfirmed);
  /// For the button: the box goes, and the game goes on.
  void OnConfirmButton();

 private:
  Callback<void()> whenConfirmed_;
};
