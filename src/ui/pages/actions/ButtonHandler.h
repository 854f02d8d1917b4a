#pragma once

#include "engine/objects/Component.h"

/// Base of what happens when the button on its object is pressed, or the toggle there turned on.
/// Disabled, it does nothing.
class ButtonHandler : public Component {
 public:
  /// Scenes may call it as well, from other events.
  virtual void OnClick() = 0;

 protected:
  /// This must be called by those who override it.
  void OnCreate() override;

 private:
  void Click();
  void Toggled(bool on);
};
