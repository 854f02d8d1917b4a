#pragma once

#include "engine/language/StableSort.h"
#include "ui/lists/DynamicListViewBase.h"
#include "ui/lists/ItemKind.h"
#include "ui/lists/ListViews.h"

/// Shows a list of items, each by a view that is made of a template.
///
///   LIST(QuestListView, QuestView)  // in the view's .cpp
///
///   // in the scene
///   { "template": "scroll_list", "in": "content",
///     "components": { "QuestListView": { "ViewPrefab": { "template": "quest_row" } } } }
///
/// SetItems fills it, called by code or by a binder whose Target is "QuestListView.SetItems". Views
/// stay where they are and get other items; what a view is given while it is inactive, it shows
/// once it is enabled.
///
/// A list with ways of its own is a class, with MEMBERS in its .cpp:
///
///   class OpenQuestListView : public DynamicListView<QuestView> {
///    protected:
///     bool IncludeItem(const Ref<Quest>& quest) override { return !quest->Done; }
///   };
template <class View>
class DynamicListView : public DynamicListViewBase {
  TEMPLATE_MEMBERS(DynamicListView, SetItems)

 public:
  using Item = std::remove_cvref_t<decltype(std::declval<const View&>().Item())>;

  /// Those that IncludeItem accepts, in the order in which they are shown.
  const std::vector<Item>& Items() const { return items_; }
  virtual void SetItems(const std::vector<Item>& items) {
    std::vector<Item> accepted = Accepted(items);
    if (invertOrder) std::reverse(accepted.begin(), accepted.end());
    ShowItems(std::move(accepted));
  }

  using DynamicListViewBase::ScrollTo;
  /// Glides to the first item for which the predicate is true. Says whether there is one.
  template <class Predicate>
  requires std::predicate<const Predicate&, const Item&>
  bool ScrollTo(const Predicate& fits) {
    const auto found = std::find_if(items_.begin(), items_.end(), fits);
    if (found == items_.end()) return false;
    ScrollTo(int(found - items_.begin()));
    return true;
  }

  int GetItemCount() const override { return int(items_.size()); }
  std::any GetItem(int index) const override {
    if (onlyVisible) {
      const int item = ItemAt(index);
      return item >= 0 ? std::any(items_[std::size_t(item)]) : std::any();
    }
    if (index < 0 || index >= int(sortedViews_.size())) return {};
    const Handle<ItemViewBase>& view = sortedViews_[std::size_t(index)];
    return view ? std::any(static_cast<const View&>(*view).Item()) : std::any();
  }
  void ShowItem(ItemViewBase& view, int index) const override {
    auto* same = dynamic_cast<ItemView<Item>*>(&view);
    if (!same) return;
    const std::any item = GetItem(index);
    same->SetItem(item.has_value() ? std::any_cast<Item>(item) : Item());
  }

  /// One for each item that is shown, in the order of the items.
  ListViews<View> Views() const { return ListViews<View>(views_); }
  /// As they stand on the screen, with the bookends.
  ListViews<View> SortedViews() const { return ListViews<View>(sortedViews_); }
  /// The first view for which the predicate is true.
  template <class Predicate>
  Handle<View> FindView(const Predicate& fits) const {
    for (std::size_t i = 0; i < views_.size(); ++i) {
      const Handle<ItemViewBase> view = views_[i];
      if (view && fits(static_cast<View&>(*view))) return static_cast<View*>(view.get());
    }
    return {};
  }

 protected:
  // What lists may do in their own way.
  virtual bool IncludeItem(const Item&) { return true; }
  /// The template for an item: one of specialisedViewPrefabs, or ViewPrefab.
  virtual Handle<ItemViewBase> GetPrefabForItem(const Item& item) {
    return items::IsMissing(item) ? ViewPrefab : PrefabOfClass(items::TypeOf(item));
  }
  virtual void ViewAdded(View&) {}
  /// The view goes; its object may come back for another item.
  virtual void ViewRemoved(View&) {}
  /// Called at every refresh, when the view has its item.
  virtual void ProcessView(View&, int /*index*/) {}

  std::vector<Item> Accepted(const std::vector<Item>& items) {
    std::vector<Item> accepted;
    accepted.reserve(items.size());
    std::copy_if(items.begin(), items.end(), std::back_inserter(accepted),
                 [this](const Item& item) { return IncludeItem(item); });
    return accepted;
  }
  void ShowItems(std::vector<Item> accepted) {
    items_ = std::move(accepted);
    Refresh();
  }

 private:
  void SortItems() override {
    if constexpr (items::Sorts<items::Class<Item>>) StableSort(items_, &items::Compare<Item>);
  }
  bool IsAnyItemBusy() const override {
    return std::any_of(items_.begin(), items_.end(), &items::IsBusy<Item>);
  }
  Handle<ItemViewBase> PrefabFor(int item) override {
    return GetPrefabForItem(items_.at(std::size_t(item)));
  }
  void GiveItem(ItemViewBase& view, int item) override {
    const bool isThere = item >= 0 && item < int(items_.size());
    Item given = isThere ? items_[std::size_t(item)] : Item();
    if (!items::IsSameItem(given, static_cast<View&>(view).Item())) ShowsOther(view);
    static_cast<View&>(view).SetItem(std::move(given));
  }
  int ItemOf(const ItemViewBase& view) const override {
    const auto found = std::ranges::find(items_, static_cast<const View&>(view).Item());
    return found == items_.end() ? -1 : int(found - items_.begin());
  }
  void GiveAllItems(DynamicListViewBase& other) const override {
    if (auto* same = dynamic_cast<DynamicListView*>(&other)) same->SetItems(items_);
  }
  Handle<ItemViewBase> ViewOn(const SceneObject& object) const override {
    return object.Get<View>();
  }
  bool SortViews(std::vector<Handle<ItemViewBase>>& views) const override {
    if constexpr (items::Sorts<View>) {
      StableSort(views, [](const Handle<ItemViewBase>& a, const Handle<ItemViewBase>& b) {
        return items::CompareThings(static_cast<View&>(*a), static_cast<View&>(*b));
      });
    }
    return items::Sorts<View>;
  }
  void Added(ItemViewBase& view) override { ViewAdded(static_cast<View&>(view)); }
  void Removed(ItemViewBase& view) override { ViewRemoved(static_cast<View&>(view)); }
  void Process(ItemViewBase& view, int index) override {
    ProcessView(static_cast<View&>(view), index);
  }

  std::vector<Item> items_;
};

/// A class of lists without ways of its own. Code that fills one has a
/// `Handle<DynamicListView<QuestView>>`.
#define LIST(List, View)                        \
  class List : public DynamicListView<View> {}; \
  MEMBERS(List)
