#pragma once

#include "enums/Strings.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

/// The text of an s_dialog_general_info that a scene's OpenPage opens.
class MessageParameterComponent : public GuiPageParameterComponent {
 public:
  Strings headingText{}, infoText{}, buttonText = Strings::BUTTON_OK;

  GuiPageParameters PageParameters() const override;
};
