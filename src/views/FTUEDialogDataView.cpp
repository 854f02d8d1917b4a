/*
 * Turns the definition of an explanation into items for a list, and fills each view with the
 * labels and images of its item, or with empty maps where it has none.
 */
#include "views/FTUEDialogDataView.h"

#include "definitions/GameDefinitions.h"

MEMBERS(FTUEDialogDataView)
LIST(FTUEDialogDataListView, FTUEDialogDataView)

std::vector<Ref<DialogDataDefinition>> FTUEDialogDataView::PagesOf(FTUEDialogData explanation) {
  std::vector<Ref<DialogDataDefinition>> pages;
  const auto definition = GameDefinitions::FTUEDialogDataDefinitions[explanation];
  if (!definition) return pages;
  for (const DialogDataDefinition& page : definition->Data) {
    // Items are Refs, so each page is copied into an object of its own.
    pages.push_back(New<DialogDataDefinition>(page));
  }
  return pages;
}

void FTUEDialogDataView::Refresh() {
  ItemView::Refresh();
  PopulateLabels(Item() ? Item()->Labels : LabelMap());
  PopulateImages(Item() ? Item()->Images : ImageMap());
}
