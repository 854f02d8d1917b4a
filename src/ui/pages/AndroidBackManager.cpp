#include "core/MonoSingleton.h"
#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "engine/widgets/Button.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

namespace {

/// Gives the device's back key to what is in front: it closes the dialog, else what is open over
/// the map, else goes back to the last menu page, else asks whether to leave the game. While
/// touches are blocked, so is the key. What a widget has used it for, an open list for example,
/// comes before that.
class AndroidBackManager : public MonoSingleton<AndroidBackManager> {
 protected:
  void OnLateUpdate() override;
};

}  // namespace

MEMBERS(AndroidBackManager)

namespace {

/// False for a page that has no button for it.
bool PressOwnButton(const Handle<GuiPage>& page) {
  const Handle<Button> own = page ? page->backButton : nullptr;
  if (own && own->CanBeUsed()) own->onClick();
  return bool(own);
}

/// What lies open there has its button for it only meanwhile.
bool CloseSomethingOnOverlays() {
  for (GuiPageIdentifier identifier : OverlaySystem::OpenPages()) {
    const Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier);
    const Handle<Button> close = page ? page->backButton : nullptr;
    if (!close || !close->CanBeUsed()) continue;
    close->onClick();
    return true;
  }
  return false;
}

void LeaveMenuPage() {
  const auto page = GuiPageLoader::GetLoadedPage(MenuSystem::CurrentlyOpenPage());
  if (!PressOwnButton(page)) MenuSystem::MoveToPreviousPage();
}

}  // namespace

void AndroidBackManager::OnLateUpdate() {
  if (!Input::WentDown(Key::Back) || GlobalSpinner::BlocksTouches()) return;
  if (OverlaySystem::CanUseBackButton() && PressOwnButton(OverlaySystem::OverDialogs())) return;
  if (DialogSystem::CanUseBackButton()) return DialogSystem::CloseCurrentPage();
  if (OverlaySystem::CanUseBackButton() && CloseSomethingOnOverlays()) return;
  if (MenuSystem::CanUseBackButton()) {
    LeaveMenuPage();
  } else if (OverlaySystem::CanUseBackButton()) {
    ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_QUIT,
                                     .infoText = Strings::MENU_QUIT_PROMPT,
                                     .okAction = &Application::Quit,
                                     .okText = Strings::MENU_QUIT,
                                     .cancelText = Strings::BUTTON_STAY});
  }
}
