/*
 * Fills the dialog from its parameters; those of another kind, or a dialog without pages, leave
 * the earlier content in place.
 */
#include "tutorial/guide/FTUEDataDialog.h"

#include "engine/objects/Members.h"
#include "views/FTUEDialogDataView.h"

MEMBERS(FTUEDataDialog, DialogData, Title)

void FTUEDataDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<FTUEDataDialogParameters>();
  const auto pages =
      given ? FTUEDialogDataView::PagesOf(given->Dialog) : std::vector<Ref<DialogDataDefinition>>();
  if (pages.empty()) return;
  DialogData = pages;
  Title = given->Title;
}
