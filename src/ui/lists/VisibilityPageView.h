#pragma once

#include <algorithm>
#include <utility>

#include "engine/objects/DerivedTemplateMembers.h"
#include "ui/lists/VisibilityListView.h"

/// Shows `maxItems` of its items at a time. After the last page comes the first again.
template <class View>
class VisibilityPageView : public VisibilityListView<View> {
  DERIVED_TEMPLATE_MEMBERS(VisibilityListView<View>, VisibilityPageView, PageIndex, NumPages,
                           NextPage, PrevPage)

 public:
  using typename DynamicListView<View>::Item;

  std::vector<Item> AllItems;
  Bindable<int> PageIndex;  ///< counted from 1
  Bindable<int> NumPages;

  /// Begins with the first page, but for the same items again: so they come when their page was
  /// covered by another. Items() are those of the page.
  void SetItems(const std::vector<Item>& items) override {
    const std::vector<Item> before = std::exchange(AllItems, this->Accepted(items));
    SortAllItems();
    NumPages = std::max((int(AllItems.size()) + PageSize() - 1) / PageSize(), 1);
    Show(AllItems == before ? std::clamp(*PageIndex, 1, *NumPages) : 1);
  }

  void NextPage() { Turn(1); }
  void PrevPage() { Turn(-1); }
  void SetPageFromItem(const Item& item) {
    if (this->maxItems < 1) return;
    auto found = std::find(AllItems.begin(), AllItems.end(), item);
    if (found == AllItems.end()) return;
    const int page = int(found - AllItems.begin()) / PageSize() + 1;
    if (page != PageIndex) Show(page);
  }

 protected:
  virtual void SortAllItems() {}

 private:
  int PageSize() const { return std::max(this->maxItems, 1); }
  void Turn(int by) {
    if (NumPages > 0) Show((PageIndex - 1 + by + NumPages) % NumPages + 1);
  }
  void Show(int page) {
    PageIndex = page;
    const int count = int(AllItems.size());
    auto at = [&](int pages) { return AllItems.begin() + std::min(PageSize() * pages, count); };
    this->ShowItems({at(page - 1), at(page)});
  }
};
