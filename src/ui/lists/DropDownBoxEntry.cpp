/*
 * Turns a click on the entry's button into a choice: the entry's callback runs, then the scene's
 * event, and then the box shows the entry and closes.
 */
#include "ui/lists/DropDownBoxEntry.h"

#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "ui/lists/DropDownBox.h"

MEMBERS(DropDownBoxEntry, onSelected, OnSelected)

void DropDownBoxEntry::OnEnable() {
  if (auto button = Object().Get<Button>()) {
    Listen(button->onClick, &DropDownBoxEntry::OnSelected);
  }
}

std::string DropDownBoxEntry::GetText() const {
  const auto text = Object().GetInChildren<Text>();
  return text ? *text->text : "";
}

void DropDownBoxEntry::SetText(const std::string& text) {
  Object().GetInChildren<Text>()->text = text;
}

void DropDownBoxEntry::OnSelected() {
  // Taken before the callbacks, which may destroy the entry: the box can then still be closed.
  const Handle<DropDownBox> box = Object().GetInParents<DropDownBox>();
  const Handle<DropDownBoxEntry> self = this;
  onSelectedCallback();
  if (self) onSelected();
  if (self && box) box->SelectEntry(*this);
  if (box) box->Close();
}

void DropDownBoxEntry::OnDeselect(const PointerEventData* touch) {
  if (auto box = Object().GetInParents<DropDownBox>()) box->FocusLeft(touch);
}
