#include "squads/synthesis/dialogs/SynthesisOutcome.h"

#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/settings/GraphicsSettingManager.h"

void SynthesisOutcome::Show() const {
  if (GraphicsSettingManager::Instance->EnableSynthesisAnimation) {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_synthesis_animation, *this});
  } else {
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_synthesis_retry, *this});
  }
}
