#include "views/bases/BaseLists.h"

#include "enums/ArkStates.h"

MEMBERS(BaseListView)
MEMBERS(BaseDropDownListView, dropDownBox, OnSelected, SelectedIndex, IsArk, ArkState, SetItems,
        SelectEntry)
MEMBERS(BaseSelectorView)

void BaseDropDownListView::SetItems(std::vector<Ref<Base>> bases) {
  items_ = std::move(bases);
  dropDownBox->ClearEntries();
  for (int i = 0; i < int(items_.size()); ++i) {
    dropDownBox->AddEntry(items_[std::size_t(i)]->GetName(true),
                          {this, [this, i] { SelectEntryCallback(i); }});
  }
}

void BaseDropDownListView::SelectEntry(int index) {
  if (index < 0 || index >= int(items_.size())) return;
  dropDownBox->SelectEntry(index);
  dropDownBox->CallSelectedEntryCallback();
}

void BaseDropDownListView::SelectEntryCallback(int index) {
  if (index >= int(items_.size())) return;
  const Base& base = *items_[std::size_t(index)];
  IsArk = base.IsArk();
  if (IsArk) ArkState = base.ArkState();
  SelectedIndex = index;
  OnSelected(index);
}

std::string BaseSelectorView::GetLabel(const Ref<Base>& base) const {
  return base ? base->GetName(true) : "";
}
