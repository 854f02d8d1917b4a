/*
 * Shows a text and runs a callback when the button is pressed.
 */
#include "ui/pages/UIMessageWithConfirm.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Text.h"

MEMBERS(UIMessageWithConfirm, information, OnConfirmButton)

void UIMessageWithConfirm::SetMessage(const std::string& message, Callback<void()> whenConfirmed) {
  whenConfirmed_ = std::move(whenConfirmed);
  information->text = message;
}

void UIMessageWithConfirm::OnConfirmButton() {
  Object().Destroy();
  // The callback is taken out of the member before it runs, so it can't run twice.
  std::exchange(whenConfirmed_, {})();
}
