#pragma once

#include "engine/objects/Bindable.h"
#include "engine/widgets/Selectable.h"

class DropDownBoxEntry;

/// Shows what is chosen; pressed, it opens a list of the choices, which the back key closes. These
/// are the entries below it, which the scene has put there or code adds:
///
///   box->AddEntry(base->GetName(), {this, [this, base] { Show(base); }});
class DropDownBox : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  /// Until something is chosen, the scene's own text.
  Bindable<std::string> TopItemText;
  Handle<SceneObject> list;      ///< open while it is active
  Handle<SceneObject> entries;   ///< their parent
  Handle<RectTransform> window;  ///< shows as many whole entries as `maxHeight` lets it
  Handle<SceneObject> listEntryPrefab;
  int maxHeight = 200;
  /// Chosen at the start. Of entries that code adds it is the first.
  Handle<DropDownBoxEntry> defaultEntry;

  /// Gives the entry's index.
  int AddEntry(const std::string& text, Callback<void()> onSelected = {});
  /// What was chosen stays on top until another entry is.
  void ClearEntries();

  int SelectedIndex() const { return selectedIndex_; }  ///< -1: none
  /// These choose without calling the entry; what does not exist is not chosen.
  void SelectEntry(int index);
  void SelectEntry(const std::string& text);
  void SelectEntry(const DropDownBoxEntry& entry);
  void CallSelectedEntryCallback();

  void ToggleDropDown();
  void Close();
  /// For what had the focus: closes the list when the player presses something outside.
  void FocusLeft(const PointerEventData* touch);

  void OnPointerClick(PointerEventData&) override;
  void OnSubmit() override;
  void OnDeselect(const PointerEventData* touch) override { FocusLeft(touch); }

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  std::vector<Handle<DropDownBoxEntry>> Entries() const;
  void SelectFirstLater();
  Task SelectFirst();
  void ResizeWindow();

  int selectedIndex_ = -1;
  bool hasAdded_ = false;
  TaskHandle choosing_;
};
