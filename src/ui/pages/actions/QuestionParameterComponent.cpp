#include "ui/pages/actions/QuestionParameterComponent.h"

#include "engine/objects/Members.h"
#include "ui/pages/ConfirmationDialog.h"

MEMBERS(QuestionParameterComponent, headingText, infoText, onOK, onCancel)

GuiPageParameters QuestionParameterComponent::PageParameters() const {
  return ConfirmationDialogParameters{
      headingText, infoText, {this, [this] { onOK(); }}, {this, [this] { onCancel(); }}};
}
