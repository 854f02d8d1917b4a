#include "ui/pages/actions/MessageParameterComponent.h"

#include "engine/objects/Members.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(MessageParameterComponent, headingText, infoText, buttonText)

GuiPageParameters MessageParameterComponent::PageParameters() const {
  return GeneralInfoDialogParameters{headingText, infoText, buttonText};
}
