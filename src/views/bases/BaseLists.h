#pragma once

#include "engine/objects/SceneEvent.h"
#include "ui/lists/DropDownBox.h"
#include "ui/lists/SelectorView.h"
#include "views/bases/BaseView.h"

class BaseListView : public DynamicListView<BaseView> {};

/// The player picks one of several bases in a drop-down box.
class BaseDropDownListView : public Component {
 public:
  Handle<DropDownBox> dropDownBox;
  SceneEvent<int> OnSelected;  ///< its place among the items

  Bindable<int> SelectedIndex;
  Bindable<bool> IsArk;
  Bindable<ArkStates> ArkState;  // of the ark that was chosen last

  const std::vector<Ref<Base>>& Items() const { return items_; }
  void SetItems(std::vector<Ref<Base>> bases);
  /// Does nothing where there is no such base.
  void SelectEntry(int index);

 private:
  void SelectEntryCallback(int index);

  std::vector<Ref<Base>> items_;
};

/// Steps through bases.
class BaseSelectorView : public SelectorView<Ref<Base>> {
 protected:
  std::string GetLabel(const Ref<Base>& base) const override;
};
