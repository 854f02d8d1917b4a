#pragma once

#include "core/EnumUtils.h"
#include "ui/lists/DynamicListView.h"

/// A list in which the player picks a value by scrolling to it.
class ValuePicker {
 public:
  virtual ~ValuePicker() = default;
  /// The value's number; nothing, where that can be picked too.
  virtual std::optional<int> GetSelection() const = 0;
};

/// Offers every value of an enumeration. Where the views show a std::optional one, the first entry
/// stands for none of them.
///
///   class RaceListView : public EnumTypesListView<RaceView> {};  // a view of std::optional<Race>
template <class View>
class EnumTypesListView : public DynamicListView<View>, public ValuePicker {
  using Item = typename DynamicListView<View>::Item;
  using Enum = items::Class<Item>;

 public:
  void ShowAll() { Show(EnumUtils::GetValues<Enum>()); }

  std::optional<int> GetSelection() const override {
    const int index = this->IndexAtScroll();
    if (index < 0) return {};
    const Item item = this->SortedViews()[std::size_t(index)].Item();
    if constexpr (std::is_same_v<Item, Enum>) {
      return int(item);
    } else {
      return item ? std::optional(int(*item)) : std::nullopt;
    }
  }

 protected:
  /// For a derived ShowAll, where the definitions say which values there are.
  void Show(const std::vector<Enum>& values) {
    std::vector<Item> all;
    if constexpr (!std::is_same_v<Item, Enum>) all.push_back({});
    all.insert(all.end(), values.begin(), values.end());
    this->SetItems(all);
  }
};
