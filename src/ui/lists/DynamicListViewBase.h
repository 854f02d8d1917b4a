#pragma once

#include <any>
#include <optional>

#include "engine/widgets/ScrollView.h"
#include "ui/lists/ItemView.h"
#include "ui/lists/ListBehaviour.h"

class DynamicListViewPaginator;
class ScrollWindow;

/// What every DynamicListView does, whatever its items are: for code that works with any list, and
/// for the scene.
class DynamicListViewBase : public ListBehaviour {
 public:
  DynamicListViewBase();
  ~DynamicListViewBase() override;

  // What the scene shows of the list.
  Bindable<int> ListSize;  ///< so many items are shown
  Bindable<bool> Empty;
  Bindable<bool> Overflowing;  ///< there are more items than may be shown
  Bindable<bool> NetworkBusy;  ///< a request about one of the items was on its way at the refresh
  Bindable<bool> Refreshing;

  /// The views have their items.
  Event<> RefreshHandlers;
  /// All views are there and switched on.
  Event<> FinishedRefreshHandlers;

  // What the scene sets.
  Handle<ItemViewBase> ViewPrefab;
  /// For items of exactly the class that the template's view names as its ItemType.
  std::vector<Handle<ItemViewBase>> specialisedViewPrefabs;
  /// The parent of the views. Unless the scene names one, it is the content of the scroll view on
  /// the list's object, or else that object itself.
  Handle<Transform> Container;
  Handle<ScrollView> scrollRect;
  /// Shows the items page by page. One on the list's object needs no mention.
  Handle<DynamicListViewPaginator> paginator;
  int maxItems = 0;  ///< 0: all
  /// Takes the last place when there are more. A list of the same kind in it gets the items.
  Handle<SceneObject> overflowPrefab;
  bool overflowObjectFirst = false;
  /// Items and views that have an order of their own are sorted by it.
  bool defaultSorting = true;
  bool invertOrder = false;
  /// Views that are not needed any more wait for other items.
  bool shouldPoolObjects = false;
  /// New views come one by one, with that many seconds between them.
  bool shouldStaggerSpawning = false;
  float staggerTime = 0;
  /// Only the items in sight have views, for lists of hundreds and thousands. The list scrolls, and
  /// its container has a layout.
  bool onlyVisible = false;
  /// With `onlyVisible`: once the list has been scrolled, the rows that the player looks at stay
  /// where they are, whatever comes and goes around them. Until then it shows its first ones.
  bool keepsPlace = false;
  /// Does the same, but opens at its last item and follows new ones as long as the player is there.
  bool staysAtEnd = false;
  /// The last item is shown once more before the first, and the first after the last, for carousels
  /// that run round.
  bool addBookends = false;

  /// Shows the items anew. Those of an inactive list wait until it is enabled.
  void Refresh() override;
  /// Refreshes the views and leaves everything else as it is.
  void RefreshAllViews();
  void ForceRemoveAllExistingViews();
  /// The next refresh comes back to where the list is scrolled now.
  void SaveScrollPosition();
  /// Glides to where that one of the items stands in the middle, also where it has no view yet.
  /// With a paginator, only to one of the page.
  void ScrollTo(int item);
  /// The view that the list is scrolled to: the first one at its start, the last one at its end. -1
  /// without views.
  int IndexAtScroll() const;
  /// Of the view at that place on the screen, bookends counted. Empty where there is none.
  virtual std::any GetItem(int index) const = 0;
  /// Gives a view outside the list the item at that place, or none. It has to be one of such items.
  virtual void ShowItem(ItemViewBase& view, int index) const = 0;

 protected:
  // Those who override these call them.
  void OnCreate() override;
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;
  void OnDestroy() override;

  /// Views that are not needed for the moment stay in their places, hidden and without an item.
  virtual bool HidesViews() const { return false; }

  // What the typed list does with its items, which are known here by their places.
  virtual void SortItems() = 0;
  virtual bool IsAnyItemBusy() const = 0;
  virtual Handle<ItemViewBase> PrefabFor(int item) = 0;
  /// Nothing, where there is no item at that place.
  virtual void GiveItem(ItemViewBase& view, int item) = 0;
  /// The view gets another item: taps that were meant for the former one count for nothing.
  void ShowsOther(ItemViewBase& view);
  /// The place of the view's item among the present ones. -1: it is gone.
  virtual int ItemOf(const ItemViewBase& view) const = 0;
  virtual void GiveAllItems(DynamicListViewBase& other) const = 0;
  // And with its views.
  virtual Handle<ItemViewBase> ViewOn(const SceneObject& object) const = 0;
  /// False for views that have no order of their own.
  virtual bool SortViews(std::vector<Handle<ItemViewBase>>& views) const = 0;
  virtual void Added(ItemViewBase& view) = 0;
  virtual void Removed(ItemViewBase& view) = 0;
  virtual void Process(ItemViewBase& view, int index) = 0;

  Handle<ItemViewBase> PrefabOfClass(const std::type_info& type) const;
  /// Of the items, the one at that place in a list with `onlyVisible`. -1: there is none.
  int ItemAt(int index) const;

  std::vector<Handle<ItemViewBase>> views_;        // one for each item that has one, in their order
  std::vector<Handle<ItemViewBase>> sortedViews_;  // as they stand, with the bookends

 private:
  void AdoptViews();
  void ChooseItems();
  void Fill(int refresh);
  Task FillOneByOne(int refresh);
  void FillViews();
  void ChooseSight();
  void FollowScroll();
  void MoveViews(int first);

  /// A row that shall stay where it is, or none where the list shall stand at its end.
  struct Hold {
    bool end = false;
    int item = 0;
    float at = 0;   // its place in the scroll view
    int moved = 0;  // so many places further than before
  };
  std::optional<Hold> HoldMiddle() const;
  std::optional<Hold> HoldPlace() const;
  bool IsLeftAtStart() const;
  bool HasStayed() const;
  void Keep(const std::optional<Hold>& hold);
  float PlaceOf(int view) const;

  int ShownViews() const { return std::min(built_, int(views_.size())); }
  /// Gives the views that are there their new items, and removes those that nobody needs.
  void UseViews();
  void Give(ItemViewBase& view, int item);
  void ProcessAt(int index);
  template <class Run>
  void Safely(const ItemViewBase& view, const Run& run);
  /// At the end of the views, or in place of the one that is there.
  void MakeView(int index);
  /// `enter` puts it into the lists, before its first hooks. These may already remove it again.
  Handle<ItemViewBase> NewView(int item, const std::function<void(ItemViewBase&)>& enter);
  void Activate(int index);
  void Hide(ItemViewBase& view);
  void RemoveView(Handle<ItemViewBase> view);
  void ArrangeViews();
  void SortShownViews();
  void AddBookends();
  void RemoveBookends();
  void TellState();
  void ShowOverflow();
  void Finish(int refresh);
  void RestoreScrollPosition();

  std::vector<Handle<ItemViewBase>> pool_, bookends_;
  int from_ = 0, count_ = 0;   // the items that are shown
  int first_ = 0, built_ = 0;  // those of them that have a view
  std::unique_ptr<ScrollWindow> window_;
  std::optional<Hold> hold_;  // for the refresh that runs
  bool isDragged_ = false;    // or was, since it was enabled
  bool isFollowing_ = false;  // the player scrolls, and brings in what comes now
  std::vector<Handle<ItemViewBase>> scrolledIn_;
  std::optional<Vector2> endAt_;  // where the content stood when the list was last at its end
  bool overflowing_ = false;
  Handle<SceneObject> overflow_;
  bool isCreated_ = false;
  bool refreshOnEnable_ = false;
  int refresh_ = 0;  // the number of the last one, which has the last word
  TaskHandle filling_;
  std::optional<float> savedPosition_;
};
