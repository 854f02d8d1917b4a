#pragma once

#include "enums/MonsterSortTypes.h"
#include "ui/lists/DynamicListView.h"

class ScrollRectSnap;

/// One of the values that monsters can be sorted by.
class MonsterSortTypeView : public ItemView<MonsterSortTypes> {
 public:
  Bindable<bool> IsTaken;  ///< an earlier key sorts by it already

  void Refresh() override;
};

/// A wheel of them, of which the one in the middle is chosen.
class MonsterSortTypeListView : public DynamicListView<MonsterSortTypeView> {
 public:
  Handle<ScrollRectSnap> snap;
  bool IncludeNone = false;

  Bindable<bool> SortDecending;

  void Show(MonsterSortTypes chosen, bool descending);
  MonsterSortTypes CurrentSortType() const;
  void ToggleSortOrder() { SortDecending = !SortDecending; }
  /// Those of earlier keys, which can't be chosen again. None can.
  void SetTaken(const std::vector<MonsterSortTypes>& types);
  bool SelectionValid() const { return !IsTaken(CurrentSortType()); }

 protected:
  void ProcessView(MonsterSortTypeView& view, int) override { view.IsTaken = IsTaken(view.Item()); }

 private:
  bool IsTaken(MonsterSortTypes type) const;

  std::vector<MonsterSortTypes> taken_;
};
