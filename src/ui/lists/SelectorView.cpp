#include "ui/lists/SelectorView.h"

MEMBERS(SelectorViewBase, ItemCount, SelectedIndex, SelectedLabel, OnSelection, SetSelection,
        SelectNextItem, SelectPreviousItem)
MEMBERS(StringSelectorView, SetItems)

void SelectorViewBase::Step(int by) {
  if (ItemCount > 0) SetSelection((ItemCount + SelectedIndex + by) % ItemCount);
}

/// The label's listeners hear of every selection, also of one with the same label.
void SelectorViewBase::Tell(int index, const std::string& label) {
  SelectedIndex = index;
  SelectedLabel = label;
  SelectedLabel.MarkChanged();
  OnSelection(index);
}
