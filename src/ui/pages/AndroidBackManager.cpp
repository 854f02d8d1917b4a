#include "ui/pages/AndroidBackManager.h"

#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(AndroidBackManager)

void AndroidBackManager::OnUpdate() {
  if (!Input::WentDown(Key::Back) || GlobalSpinner::BlocksTouches()) return;
  if (DialogSystem::CanUseBackButton()) {
    DialogSystem::CloseCurrentPage();
  } else if (MenuSystem::CanUseBackButton()) {
    MenuSystem::MoveToPreviousPage();
  } else if (OverlaySystem::CanUseBackButton()) {
    ConfirmationDialog::ShowConfirm(Strings::MENU_QUIT, Strings::MENU_QUIT_PROMPT,
                                    &Application::Quit);
  }
}
