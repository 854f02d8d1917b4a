/*
 * Opens and closes a list of entries and keeps the index and text of the chosen one.
 * ToggleDropDown opens it; when an entry is pressed, DropDownBoxEntry::OnSelected calls
 * SelectEntry and Close. An index is a place in Entries(), which reads the scene afresh at each
 * call, so it holds only while the entries stay the same.
 */
#include "ui/lists/DropDownBox.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "ui/lists/DropDownBoxEntry.h"

MEMBERS(DropDownBox, TopItemText, list, entries, window, listEntryPrefab, maxHeight, defaultEntry,
        ClearEntries, CallSelectedEntryCallback, ToggleDropDown, Close)

void DropDownBox::OnEnable() {
  Selectable::OnEnable();
  if (list) Close();  // its page was left while it was open
  SelectFirstLater();
}

void DropDownBox::OnUpdate() {
  if (!list || !list->ActiveSelf() || !Input::WentDown(Key::Back)) return;
  Close();
  Input::Use(Key::Back);
}

/// Whoever fills the box has until the end of the frame to choose.
void DropDownBox::SelectFirstLater() {
  // choosing_ lets one task serve many calls: three AddEntry calls in a frame start one choice.
  if (selectedIndex_ < 0 && !choosing_ && ActiveAndEnabled()) choosing_ = StartTask(SelectFirst());
}

Task DropDownBox::SelectFirst() {
  co_await EndOfFrame();
  ResizeWindow();
  // Somebody may have chosen during the wait, and that choice stands.
  if (selectedIndex_ >= 0) co_return;
  // Without a default, the first entry is taken if code has added any; otherwise nothing is
  // chosen.
  if (defaultEntry) {
    SelectEntry(*defaultEntry);
  } else if (hasAdded_) {
    SelectEntry(0);
  }
}

std::vector<Handle<DropDownBoxEntry>> DropDownBox::Entries() const {
  return entries->GetAllInChildren<DropDownBoxEntry>();
}

int DropDownBox::AddEntry(const std::string& text, Callback<void()> onSelected) {
  hasAdded_ = true;
  SceneObject& object = SceneObject::Clone(*listEntryPrefab, entries->GetTransform());
  DropDownBoxEntry& entry = *object.Get<DropDownBoxEntry>();
  entry.SetText(text);
  entry.onSelectedCallback = std::move(onSelected);
  ResizeWindow();
  SelectFirstLater();
  return int(Entries().size()) - 1;
}

void DropDownBox::ClearEntries() {
  // selectedIndex_ stays, so entries added later do not set off a first choice if one was made
  // before.
  for (const Handle<DropDownBoxEntry>& entry : Entries()) entry->Object().Destroy();
}

void DropDownBox::SelectEntry(int index) {
  const auto all = Entries();
  if (index >= 0 && index < int(all.size())) SelectEntry(*all[std::size_t(index)]);
}

void DropDownBox::SelectEntry(const std::string& text) {
  for (const Handle<DropDownBoxEntry>& entry : Entries()) {
    if (entry->GetText() == text) return SelectEntry(*entry);
  }
}

void DropDownBox::SelectEntry(const DropDownBoxEntry& entry) {
  const auto all = Entries();
  const auto found = std::find(all.begin(), all.end(), &entry);
  selectedIndex_ = found != all.end() ? int(found - all.begin()) : -1;
  // An entry without text leaves the former one on top.
  if (const std::string text = entry.GetText(); !text.empty()) TopItemText = text;
}

void DropDownBox::CallSelectedEntryCallback() {
  const auto all = Entries();
  if (selectedIndex_ >= 0 && selectedIndex_ < int(all.size())) {
    all[std::size_t(selectedIndex_)]->OnSelected();
  }
}

void DropDownBox::OnPointerClick(PointerEventData&) {
  if (CanBeUsed()) ToggleDropDown();
}
void DropDownBox::OnSubmit() {
  if (CanBeUsed()) ToggleDropDown();
}

void DropDownBox::ToggleDropDown() {
  list->SetActive(!list->ActiveSelf());
  if (!list->ActiveSelf()) return;
  ResizeWindow();
  Select();
}

void DropDownBox::Close() { list->SetActive(false); }

void DropDownBox::FocusLeft(const PointerEventData* touch) {
  // Focus that goes without a press leaves the list open.
  if (!touch) return;
  const bool isInside =
      touch->hit && (touch->hit == &Object() || touch->hit->GetTransform().IsBelow(GetTransform()));
  if (!isInside) Close();
}

void DropDownBox::ResizeWindow() {
  if (!list->ActiveInHierarchy()) return;  // nothing is laid out there
  const RectTransform& all = RectTransform::Of(entries->GetTransform());
  float height = 0;
  for (const Handle<DropDownBoxEntry>& entry : Entries()) {
    const RectTransform& rect = RectTransform::Of(*entry);
    const float end = all.LocalRect().Max().y - rect.LocalPosition().y - rect.LocalRect().Min().y;
    // The end is the entry's lower edge, measured from the top. Entries that end at 45, 90, 135,
    // 180 and 225 give 180 for a maxHeight of 200. The first counts even if it is too high, so
    // that the window shows something.
    if (height == 0 || end <= float(maxHeight)) height = std::max(height, end);
  }
  if (height > 0) window->SetSize({window->Size().x, height});
}
