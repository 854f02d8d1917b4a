/*
 * Shows a page with a picker that is built anew each time and removed when the page closes. OnShow
 * stores the answer and adds the picker, OnConfirm passes the selection to that answer, and
 * RemovePicker clears both.
 */
#include "ui/lists/SortFilterDialog.h"

#include "enums/GuiPageIdentifier.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(SortFilterDialog, container, Title, SubTitle, OnConfirm)

void SortFilterDialog::Show(Parameters parameters) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_auction_filter, std::move(parameters)});
}

void SortFilterDialog::OnHide(const GuiPageParameters& parameters) {
  // A page that is merely covered keeps its picker, and with it the player's selection.
  const bool isOnlyCovered = DialogSystem::PageIsOpen(parameters);
  if (!isOnlyCovered) RemovePicker();
}

void SortFilterDialog::OnShow(const GuiPageParameters& parameters) {
  RemovePicker();
  const auto* shown = parameters.As<Parameters>();
  if (!shown) return;
  Title = StringTable::GetString(shown->Title);
  SubTitle = StringTable::GetString(shown->SubTitle);
  answer_ = shown->OnConfirmPressed;
  ValuePicker& picker = shown->addPicker(*container, shown->entry);
  // The cast throws if the picker is not also a list.
  auto& list = dynamic_cast<DynamicListViewBase&>(picker);
  picker_ = {&picker, list};
  if (list.scrollRect) list.scrollRect->ResetScroll();
}

void SortFilterDialog::RemovePicker() {
  answer_ = {};
  if (!picker_) return;
  auto& list = dynamic_cast<DynamicListViewBase&>(*picker_);
  list.ForceRemoveAllExistingViews();
  list.Destroy();
}

void SortFilterDialog::OnConfirm() {
  if (!picker_) return;
  const std::optional<int> value = picker_->GetSelection();
  // Copied, like the value, before the page closes: hiding it runs RemovePicker, which clears
  // answer_.
  const Parameters::Answer answer = answer_;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_auction_filter);
  answer(value);
}
