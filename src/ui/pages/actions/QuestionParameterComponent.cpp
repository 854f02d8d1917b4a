#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "enums/Strings.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

namespace {

/// The question of an s_dialog_confirmation that a scene's OpenPage opens, and what its answers do.
class QuestionParameterComponent : public GuiPageParameterComponent {
 public:
  Strings headingText{}, infoText{};
  SceneEvent<> onOK, onCancel;

  GuiPageParameters PageParameters() const override;
};

}  // namespace

MEMBERS(QuestionParameterComponent, headingText, infoText, onOK, onCancel)

GuiPageParameters QuestionParameterComponent::PageParameters() const {
  return ConfirmationDialogParameters{
      headingText, infoText, {this, [this] { onOK(); }}, {this, [this] { onCancel(); }}};
}
