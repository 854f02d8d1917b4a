/*
 * Packs three texts set in the scene into the parameters of a general info dialog.
 */
#include "engine/objects/Members.h"
#include "enums/Strings.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

namespace {

/// The text of an s_dialog_general_info that a scene's OpenPage opens.
class MessageParameterComponent : public GuiPageParameterComponent {
 public:
  Strings headingText{}, infoText{}, buttonText = Strings::BUTTON_OK;

  GuiPageParameters PageParameters() const override;
};

}  // namespace

MEMBERS(MessageParameterComponent, headingText, infoText, buttonText)

GuiPageParameters MessageParameterComponent::PageParameters() const {
  // These go by position, so their order matters: all three have the same type here, and the
  // compiler wouldn't notice a swap.
  return GeneralInfoDialogParameters{headingText, infoText, buttonText};
}
