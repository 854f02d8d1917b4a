#pragma once

#include "engine/objects/SceneEvent.h"
#include "enums/Strings.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

/// The question of an s_dialog_confirmation that a scene's OpenPage opens, and what its answers do.
class QuestionParameterComponent : public GuiPageParameterComponent {
 public:
  Strings headingText{}, infoText{};
  SceneEvent<> onOK, onCancel;

  GuiPageParameters PageParameters() const override;
};
