/*
 * Cuts an item total into pages and updates the bound values; SetPage only moves page_, and the
 * refresh it raises has to call UpdateRange for the rest.
 */
#include "ui/lists/DynamicListViewPaginator.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/ScrollView.h"

MEMBERS(DynamicListViewPaginator, itemsPerPage, paginationThreshold, CurrentPage, PageCount,
        Paginating, CanMoveNext, CanMovePrevious, SetPage, NextPage, PreviousPage)

DynamicListViewPaginator::Range DynamicListViewPaginator::UpdateRange(int total) {
  const bool hasPages = total > 0 && itemsPerPage > 0;
  count_ = hasPages ? (total - 1) / itemsPerPage + 1 : 1;
  // Fewer items can end the current page: from 41 to 40 at 20 each, page_ drops from 2 to 1.
  page_ = std::min(page_, count_ - 1);
  Paginating = hasPages && total > std::max(itemsPerPage, paginationThreshold);
  PageCount = count_;
  CurrentPage = page_ + 1;
  CanMoveNext = page_ < count_ - 1;
  CanMovePrevious = page_ > 0;
  if (!hasPages) return {0, std::max(total, 0)};
  const int first = page_ * itemsPerPage;
  return {first, first + std::min(itemsPerPage, total - first)};
}

void DynamicListViewPaginator::SetPage(int page) {
  // The 0 comes last, as count_ is 0 before the first UpdateRange.
  const int before = std::exchange(page_, std::max(std::min(page, count_ - 1), 0));
  if (page_ == before) return;
  OnRefresh();
  // Follows the refresh, since UpdateRange sets CurrentPage.
  OnPageChanged(CurrentPage);
  if (auto scroll = Object().Get<ScrollView>()) scroll->ResetScroll();
}
