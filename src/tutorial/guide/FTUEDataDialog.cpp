#include "tutorial/guide/FTUEDataDialog.h"

#include "definitions/GameDefinitions.h"

MEMBERS(FTUEDataDialog, DialogData, Title)
MEMBERS(FTUEDialogDataView)
LIST(FTUEDialogDataListView, FTUEDialogDataView)

void FTUEDataDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<FTUEDataDialogParameters>();
  const auto dialog = given ? GameDefinitions::FTUEDialogDataDefinitions[given->Dialog] : nullptr;
  if (!dialog) return;
  std::vector<Ref<DialogDataDefinition>> all;
  for (const DialogDataDefinition& one : dialog->Data)
    all.push_back(New<DialogDataDefinition>(one));
  DialogData = all;
  Title = given->Title;
}

void FTUEDialogDataView::Refresh() {
  ItemView::Refresh();
  PopulateLabels(Item() ? Item()->Labels : LabelMap());
  PopulateImages(Item() ? Item()->Images : ImageMap());
}
