#pragma once

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "ui/binding/BindingUtils.h"
#include "ui/lists/ItemKind.h"

/// What every view of one item has, whatever the item is: texts, flags, figures and pictures by
/// their kind, which the widgets below it show through binders.
class ItemViewBase : public Component {
 public:
  ItemViewBase();
  ~ItemViewBase() override;

  LabelCells Labels;
  FlagCells Flags;
  StatCells Stats;
  ImageCells Images;
  /// There is something to show.
  Bindable<bool> ValidItemSet;

  /// The class of its items. A list with several templates shows items of exactly that class by it.
  virtual const std::type_info& ItemType() const = 0;
  /// Shows the item anew. Those who override it call it first.
  virtual void Refresh() = 0;
  /// A list has just switched the view on.
  virtual void RunActivation() {}

 protected:
  void PopulateLabels(const LabelMap& texts) { BindingUtils::PopulateStrings(Labels, texts); }
  void PopulateImages(const ImageMap& ids) { BindingUtils::PopulateImages(Images, ids); }
  /// Those of `overrides` take the place of others of their kind.
  void PopulateImages(const ImageMap& ids, const ImageMap& overrides);

 private:
  friend class DynamicListViewBase;
  Handle<ItemViewBase> madeOf_;  // the template, for the list that made it
};

/// Shows one item: a building, a quest, a choice. It refreshes when it is enabled and whenever it
/// is given another item meanwhile.
///
///   class BuildingView : public ItemView<Ref<Building>> {
///    public:
///     void Refresh() override {
///       ItemView::Refresh();
///       if (Item()) PopulateLabels(Item()->Definition()->Labels);
///     }
///   };
template <class T>
class ItemView : public ItemViewBase {
  TEMPLATE_MEMBERS(ItemView, ItemBinding)

 public:
  Bindable<T> ItemBinding;

  ItemView() { ItemBinding.Changed += {this, &ItemView::OnItemChanged}; }

  const T& Item() const { return ItemBinding.Value(); }
  virtual void SetItem(T item) { ItemBinding = std::move(item); }
  const std::type_info& ItemType() const override { return typeid(items::Class<T>); }

  void Refresh() override {
    ValidItemSet = !items::IsMissing(Item());  // every value of an enumeration is something
  }

 protected:
  /// Code, a list or a binder has given it another item: the place for what must follow the item,
  /// since binders write ItemBinding. Comes before the refresh, and also while it is disabled.
  virtual void OnItemChanged() {}

  void OnEnable() override {
    BaseHookRuns<ItemView, "OnEnable">();
    Listen(ItemBinding, &ItemView::Refresh);
  }
};
