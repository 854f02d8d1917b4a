#include "ui/pages/actions/WaitForDialogPage.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Selectable.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"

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
