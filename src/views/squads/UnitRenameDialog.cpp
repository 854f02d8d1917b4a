/*
 * Keeps the parameters it was opened with, so that confirming calls back only where the name
 * differs from the one it began with.
 */
#include "views/squads/UnitRenameDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(UnitRenameDialog, CurrentName, SetCurrentName, ConfirmSetName)

void UnitRenameDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<UnitRenameDialogParameters>();
  opened_ = opened ? *opened : UnitRenameDialogParameters();
  CurrentName = opened_.CurrentName;
}

void UnitRenameDialog::ConfirmSetName() {
  // Taken before the page is closed.
  const std::string name = CurrentName;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_unit_rename);
  if (name != opened_.CurrentName) opened_.SetNameCallback(name);
}
