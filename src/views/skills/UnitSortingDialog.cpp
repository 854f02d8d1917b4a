/*
 * Lets three wheels set the keys and directions of a sort, and hands the result to whoever opened
 * the dialog. OnShow turns the wheels to the present keys, and each change of a page runs Check,
 * which compares every wheel with those before it. ConfirmSelection writes the choice into the
 * caller's record and then calls back.
 */
#include "views/skills/UnitSortingDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/skills/MonsterSortTypeView.h"

MEMBERS(UnitSortingDialog, first, second, third, SelectionValid, ConfirmSelection)

void UnitSortingDialog::OnEnable() {
  for (const auto& wheel : {first, second, third}) {
    Listen(wheel->snap->CurrentPage, &UnitSortingDialog::Check);
  }
}

void UnitSortingDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<UnitSortingDialogParameters>();
  // Falls back to empty parameters, so that the record of an earlier caller isn't written to.
  parameters_ = given ? *given : UnitSortingDialogParameters();
  const MonsterSortParams by =
      parameters_.sortParams ? *parameters_.sortParams : MonsterSortParams();
  first->Show(by.Sort1stType, by.Sort1stDecending);
  second->Show(by.Sort2ndType, by.Sort2ndDecending);
  third->Show(by.Sort3rdType, by.Sort3rdDecending);
  Check();
}

void UnitSortingDialog::Check() {
  // The taken types must be set before validity is read. With A, A and None the second wheel is
  // invalid; None, None and None is valid.
  second->SetTaken({first->CurrentSortType()});
  third->SetTaken({first->CurrentSortType(), second->CurrentSortType()});
  SelectionValid = second->SelectionValid() && third->SelectionValid();
}

void UnitSortingDialog::ConfirmSelection() {
  // Parameters and choice are copied before the page closes, so that nothing afterwards depends on
  // the dialog's state.
  const UnitSortingDialogParameters parameters = parameters_;
  const MonsterSortParams chosen{first->CurrentSortType(),  first->SortDecending,
                                 second->CurrentSortType(), second->SortDecending,
                                 third->CurrentSortType(),  third->SortDecending};
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_units_sorting);
  // Without a record the callback isn't called either.
  if (!parameters.sortParams) return;
  *parameters.sortParams = chosen;
  parameters.sortingCallback(chosen);
}
