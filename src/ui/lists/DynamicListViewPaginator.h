#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

class ScrollView;

/// Lets a list show its items page by page. It stands on the list's object; buttons call its
/// operations, and binders show its values.
///
///   "MemberListView": { "ViewPrefab": { "template": "member_row" } },
///   "DynamicListViewPaginator": { "itemsPerPage": 20 }
class DynamicListViewPaginator : public Component {
 public:
  int itemsPerPage = 0;
  /// With no more items than this there are no pages.
  int paginationThreshold = 0;

  Bindable<int> CurrentPage;  ///< counted from 1
  Bindable<int> PageCount;
  Bindable<bool> Paginating;
  Bindable<bool> CanMoveNext, CanMovePrevious;

  /// Another page is to be shown.
  Event<> OnRefresh;
  Event<int> OnPageChanged;

  struct Range {
    int first, end;
  };
  /// The items of the current page, of so many. For whoever shows them, at each refresh.
  Range UpdateRange(int totalItems);

  /// Counted from 0.
  void SetPage(int page);
  void NextPage() { SetPage(page_ + 1); }
  void PreviousPage() { SetPage(page_ - 1); }

 private:
  int page_ = 0, count_ = 0;
};
