/*
 * Takes a new name for the player it was opened with and hands it to PlayerState on submit.
 * InputIsValid links the steps: OnShow and each change of the text set it, and SubmitName does
 * nothing while it is false.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/heroes/ShameHeroDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/player/ValidationUtils.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Lets the player give a captive another name, which everybody sees for a while.
class ShameHeroDialog : public GuiPageContent {
 public:
  Handle<InputField> inputField;

  Bindable<Ref<::Player>> Player;
  Bindable<bool> InputIsValid;

  void SubmitName();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  // Coming back leaves the typed name alone; running OnShow here would put the original name back.
  void OnReturn(const GuiPageParameters&) override {}
};

}  // namespace

MEMBERS(ShameHeroDialog, inputField, Player, InputIsValid, SubmitName)

void ShameHeroDialog::OnEnable() {
  Listen(inputField->onValueChanged, [this](const std::string& name) {
    // Whatever ValidatePlayerName returns counts as an objection, so the name is valid when there
    // is none.
    InputIsValid = !ValidationUtils::ValidatePlayerName(name, "");
  });
}

void ShameHeroDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<ShameHeroDialogParameters>();
  const Ref<::Player> player = shown ? shown->Player : nullptr;
  Player = player;
  inputField->text = player ? player->OriginalName() : "";
  // The original name is judged as well, before anything is typed. Without a player this is false,
  // which blocks SubmitName.
  InputIsValid = player && !ValidationUtils::ValidatePlayerName(*inputField->text, "");
}

void ShameHeroDialog::SubmitName() {
  if (!InputIsValid || !*Player) return;
  PlayerState::Instance->ShamePlayer(Player->get()->PlayerId, inputField->text);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_shame_hero);
}
