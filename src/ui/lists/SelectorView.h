#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "ui/lists/ItemKind.h"

/// What every SelectorView does.
class SelectorViewBase : public Component {
 public:
  Bindable<int> ItemCount;
  Bindable<int> SelectedIndex;
  Bindable<std::string> SelectedLabel;
  SceneEvent<int> OnSelection;

  int GetItemCount() const { return ItemCount; }
  /// Does nothing where there is no such item, or one like the selected one.
  virtual void SetSelection(int index) = 0;
  /// Both go round.
  void SelectNextItem() { Step(1); }
  void SelectPreviousItem() { Step(-1); }

 protected:
  void Tell(int index, const std::string& label);

 private:
  void Step(int by);
};

/// Chooses one of several items by stepping through them: one of the player's bases, a skill, a
/// text. The scene shows its label and wires its steps to buttons.
template <class T>
class SelectorView : public SelectorViewBase {
  TEMPLATE_MEMBERS(SelectorView, BindableItems, SelectedItem)

 public:
  Bindable<std::vector<T>> BindableItems;
  Bindable<T> SelectedItem;

  const std::vector<T>& Items() const { return BindableItems; }
  /// What is selected stays so, also where it is another record of the same.
  void SetItems(std::vector<T> items) {
    BindableItems = std::move(items);
    ItemCount = int(Items().size());
    const int index = hasSelection_ ? IndexOf(*SelectedItem) : -1;
    if (index < 0) return;
    SelectedIndex = index;
    SelectedItem = Items()[std::size_t(index)];
  }

  void SetSelection(int index) override {
    if (index < 0 || index >= int(Items().size())) return;
    const T item = Items()[std::size_t(index)];
    if (hasSelection_ && items::Compare(*SelectedItem, item) == 0) return;
    hasSelection_ = !items::IsMissing(item);
    SelectedItem = item;
    Tell(index, GetLabel(item));
  }
  /// The first item like that one.
  void Select(const T& item) { SetSelection(IndexOf(item)); }

 protected:
  virtual std::string GetLabel(const T& item) const = 0;

 private:
  /// -1 where there is none.
  int IndexOf(const T& item) const {
    for (int i = 0; i < int(Items().size()); ++i) {
      if (items::Compare(Items()[std::size_t(i)], item) == 0) return i;
    }
    return -1;
  }

  bool hasSelection_ = false;
};

class StringSelectorView : public SelectorView<std::string> {
 protected:
  std::string GetLabel(const std::string& item) const override { return item; }
};
