#include <cstdint>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Selectable.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

/// Disables its button from the press until a dialog shows: the server may have to answer first.
class WaitForDialogPage : public ButtonHandler {
 public:
  GuiPageIdentifier page{};  ///< None: any change of the dialogs will do

  void OnClick() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPagesUpdated();
  void StopWaiting();
};

}  // namespace

MEMBERS(WaitForDialogPage, page)

void WaitForDialogPage::OnEnable() { StopWaiting(); }
void WaitForDialogPage::OnDisable() { StopWaiting(); }

void WaitForDialogPage::OnClick() {
  StopWaiting();
  if (auto button = Object().Get<Selectable>()) button->interactable = false;
  DialogSystem::OnPagesUpdated += {this, &WaitForDialogPage::OnPagesUpdated};
}

void WaitForDialogPage::OnPagesUpdated() {
  if (page == GuiPageIdentifier::None || page == DialogSystem::CurrentlyOpenPage()) StopWaiting();
}

void WaitForDialogPage::StopWaiting() {
  DialogSystem::OnPagesUpdated -= {this, &WaitForDialogPage::OnPagesUpdated};
  if (auto button = Object().Get<Selectable>()) button->interactable = true;
}
