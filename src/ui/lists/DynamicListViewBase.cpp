/*
 * Fills a container with views for a list's items and keeps both in step. Refresh runs it all:
 * ChooseItems settles the range from_ and count_, ChooseSight narrows it to first_ and built_ when
 * only visible rows have views, and Fill or FillOneByOne reuses, makes and removes views, arranges
 * them, tells the state and finishes. With a window, OnLateUpdate moves the same views along as
 * the list scrolls. Code called on the way may refresh again or destroy views, so refresh_ numbers
 * the runs and handles are checked before use.
 */
#include "ui/lists/DynamicListViewBase.h"

#include <algorithm>

#include "engine/input/EventSystem.h"
#include "engine/language/Numbers.h"
#include "engine/language/ScopedFlag.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/platform/Log.h"
#include "engine/widgets/Canvas.h"
#include "ui/lists/DynamicListViewPaginator.h"
#include "ui/lists/ScrollWindow.h"

MEMBERS(DynamicListViewBase, ListSize, Empty, Overflowing, NetworkBusy, Refreshing, ViewPrefab,
        specialisedViewPrefabs, Container, scrollRect, paginator, maxItems, overflowPrefab,
        overflowObjectFirst, defaultSorting, invertOrder, shouldPoolObjects, shouldStaggerSpawning,
        staggerTime, onlyVisible, keepsPlace, staysAtEnd, addBookends, RefreshAllViews,
        ForceRemoveAllExistingViews, SaveScrollPosition)

DynamicListViewBase::DynamicListViewBase() = default;
DynamicListViewBase::~DynamicListViewBase() = default;

void DynamicListViewBase::OnCreate() {
  BaseHookRuns<DynamicListViewBase, "OnCreate">();
  ListBehaviour::OnCreate();
  // The scene's own choice of Container comes first, then the content of a scroll view on this
  // object, then this object itself.
  const Handle<ScrollView> own = Object().Get<ScrollView>();
  if (!Container && own) Container = own->content;
  if (!Container) Container = &GetTransform();
  const Handle<ScrollView> around = Container->Object().GetInParents<ScrollView>();
  // A scroll view is taken if it moves this very container; a list that is a part of larger
  // scrolled content gets none.
  if (!scrollRect && around && around->content == Container) scrollRect = around;
  AdoptViews();
  if (!paginator) paginator = Object().Get<DynamicListViewPaginator>();
  if (paginator) paginator->OnRefresh += {this, &DynamicListViewBase::Refresh};
  isCreated_ = true;
}

void DynamicListViewBase::OnEnable() {
  BaseHookRuns<DynamicListViewBase, "OnEnable">();
  isDragged_ = false;
  if (keepsPlace && scrollRect) Listen(scrollRect->onBeginDrag, [this] { isDragged_ = true; });
  if (refreshOnEnable_) Refresh();
}

void DynamicListViewBase::OnDisable() {
  BaseHookRuns<DynamicListViewBase, "OnDisable">();
  // A staggered filling that is cut off here starts anew with the next enabling.
  if (!Refreshing) return;
  filling_.Stop();
  refreshOnEnable_ = true;
}

void DynamicListViewBase::OnDestroy() {
  BaseHookRuns<DynamicListViewBase, "OnDestroy">();
  // Pooled views have left the container, so they would not go with it.
  for (const Handle<ItemViewBase>& view : pool_) {
    if (view) view->Object().Destroy();
  }
}

/// Those that the scene has put there are the first to be used.
void DynamicListViewBase::AdoptViews() {
  for (int i = 0; i < Container->ChildCount(); ++i) {
    Handle<ItemViewBase> view = ViewOn(Container->Child(i).Object());
    if (!view) continue;
    // UseViews compares this with the template an item asks for, and replaces the view if another
    // is wanted.
    view->madeOf_ = ViewPrefab;
    views_.push_back(view);
    sortedViews_.push_back(view);
    Added(*view);
  }
}

void DynamicListViewBase::Refresh() {
  // Refreshes that are put off count too, so that an earlier one still under way finds itself
  // overtaken.
  const int refresh = ++refresh_;
  refreshOnEnable_ = !isCreated_ || !Container || !Object().ActiveInHierarchy();
  if (refreshOnEnable_) {
    built_ = 0;  // a refresh that is under way gives out none of the new items
    return;
  }
  filling_.Stop();
  ListBehaviour::Refresh();
  Refreshing = true;
  // Before ChooseItems, so that the page or maxItems cuts from the sorted items.
  if (defaultSorting) SortItems();
  ChooseItems();
  if (!shouldStaggerSpawning) return Fill(refresh);
  TaskHandle filling = StartTask(FillOneByOne(refresh));
  // If a refresh inside this call was the later one, filling_ is that one's task and must stay.
  if (refresh == refresh_) filling_ = std::move(filling);
  // A first try with the views there are; Finish does it again when all exist, and forgets the
  // position.
  RestoreScrollPosition();
}

void DynamicListViewBase::ChooseItems() {
  const int total = GetItemCount();
  from_ = 0;
  overflowing_ = false;
  if (paginator) {
    const DynamicListViewPaginator::Range page = paginator->UpdateRange(total);
    from_ = page.first;
    count_ = page.end - page.first;
    if (paginator->Paginating) return ChooseSight();
  }
  from_ = 0;
  overflowing_ = maxItems > 0 && total > maxItems;
  // The overflow object takes the place of a view: with maxItems 5 and 8 items there are 4 views
  // and the object, or 5 views if there is no overflowPrefab.
  count_ = !overflowing_ ? total : overflowPrefab ? maxItems - 1 : maxItems;
  ChooseSight();
}

void DynamicListViewBase::ChooseSight() {
  // HoldPlace needs the former first_ to know what the views showed, but the new range and items
  // to find where theirs went; so it is asked right here.
  hold_ = onlyVisible && scrollRect ? HoldPlace() : std::nullopt;
  first_ = from_;
  built_ = count_;
  const auto layout = Container->Object().Get<LayoutGroup>();
  if (!onlyVisible || !scrollRect || !layout || !ViewPrefab) return;
  // A grid fills row after row: sideways, every item moves when the number of columns does.
  if (!scrollRect->vertical && dynamic_cast<GridLayout*>(layout.get())) return;
  if (!window_) {
    window_ = std::make_unique<ScrollWindow>(*scrollRect, *layout, RectTransform::Of(*ViewPrefab));
  }
  // An item that has moved within the list takes the window along by as many rows. In the other
  // case a hold can only be one for the end, so has_value() says whether to start there.
  if (hold_ && !hold_->end) {
    window_->Move(count_, hold_->moved);
  } else {
    window_->Restart(count_, hold_.has_value());
  }
  // The window counts from the start of the range: with from_ 20 and its First() 3, view 0 shows
  // item 23.
  first_ = from_ + window_->First();
  built_ = window_->Count();
}

static bool IsGone(const Handle<ItemViewBase>& view) { return !view; }

float DynamicListViewBase::PlaceOf(int view) const {
  // Measured against the scroll view and not the content, so that scrolling and growing rows
  // change it.
  const Rect place =
      RectTransform::Of(*views_[std::size_t(view)]).RectIn(scrollRect->GetTransform());
  return scrollRect->vertical ? place.Max().y : place.x;
}

/// The one in the middle, since those at the ends may go out of sight.
std::optional<DynamicListViewBase::Hold> DynamicListViewBase::HoldMiddle() const {
  const int middle = ShownViews() / 2;
  if (ShownViews() == 0 || std::any_of(views_.begin(), views_.end(), &IsGone)) return {};
  return Hold{.item = first_ + middle, .at = PlaceOf(middle)};
}

/// Whoever pulls it past its start wants to see what comes before, and has scrolled, too.
bool DynamicListViewBase::IsLeftAtStart() const {
  constexpr float kRounding = 1e-4f;
  const float way =
      scrollRect->vertical ? 1 - scrollRect->VerticalPosition() : scrollRect->HorizontalPosition();
  // At a vertical position of 1 the way is 0. With keepsPlace, a list left there holds no item, so
  // what is added in front comes into view.
  return !isDragged_ && way < kRounding;
}

/// Since the list was last at its end, nobody has scrolled. Rows may have grown.
bool DynamicListViewBase::HasStayed() const {
  constexpr float kRounding = 0.5f;  // where a content of many rows stands is not exact
  return endAt_ && (*endAt_ - *scrollRect->content->anchoredPosition).Length() < kRounding;
}

/// While the views still have their former items.
std::optional<DynamicListViewBase::Hold> DynamicListViewBase::HoldPlace() const {
  if (!staysAtEnd && (!keepsPlace || IsLeftAtStart())) return {};
  const bool follows =
      staysAtEnd && !scrollRect->IsDragging() && (HasStayed() || scrollRect->IsAtEnd());
  const int count = ShownViews();
  for (int i = 0; i < count && !follows; ++i) {  // from the middle to both ends
    // For five views this goes 2, 1, 3, 0, 4.
    const int view = count / 2 + (i % 2 ? -(i + 1) / 2 : i / 2);
    if (view < 0 || view >= count || !views_[std::size_t(view)]) continue;
    const int item = ItemOf(*views_[std::size_t(view)]);
    if (item < from_ || item >= from_ + count_) continue;
    // If view 2 had item 12 with first_ 10, and three items came in before it, item is 15 and
    // moved is 3.
    return Hold{.item = item, .at = PlaceOf(view), .moved = item - first_ - view};
  }
  return staysAtEnd ? std::optional(Hold{.end = true}) : std::nullopt;
}

void DynamicListViewBase::Keep(const std::optional<Hold>& hold) {
  if (!hold) return;
  if (hold->end) {
    scrollRect->ScrollToEnd();
    // HasStayed compares with this to tell growing rows from somebody's scrolling.
    endAt_ = *scrollRect->content->anchoredPosition;
    return;
  }
  const int view = hold->item - first_;
  if (view < 0 || view >= ShownViews() || !views_[std::size_t(view)]) return;
  const float by = hold->at - PlaceOf(view);
  scrollRect->Shift(scrollRect->vertical ? Vector2{0, by} : Vector2{by, 0});
}

/// Follows the scroll view, which has moved before it.
void DynamicListViewBase::OnLateUpdate() {
  BaseHookRuns<DynamicListViewBase, "OnLateUpdate">();
  if (!window_ || filling_) return;
  if (!staysAtEnd) return FollowScroll();
  // Rows at the end may have grown since, or do so as they come into sight.
  const bool follows = !scrollRect->IsDragging() && (HasStayed() || scrollRect->IsAtEnd());
  if (follows && !scrollRect->IsAtEnd()) scrollRect->ScrollToEnd();
  const Vector2 size = scrollRect->content->Size();
  FollowScroll();
  // Past the end of what is shorter now it would spring back, as if somebody had scrolled.
  const bool isRight = scrollRect->IsAtEnd() && scrollRect->content->Size() == size;
  if (follows && !isRight) scrollRect->ScrollToEnd();
  // Emptied when somebody has scrolled away, so that HasStayed is false until the end is reached
  // again.
  endAt_ = follows ? std::optional(*scrollRect->content->anchoredPosition) : std::nullopt;
}

void DynamicListViewBase::FollowScroll() {
  // Rows that come into sight may be longer than they were thought to be.
  const std::optional<Hold> hold = HoldMiddle();
  if (!window_->Update()) return;
  {
    // While this is set, ShowsOther takes a view's other item for one that was scrolled in, not
    // for a new one.
    const ScopedFlag following(isFollowing_);
    MoveViews(from_ + window_->First());
  }
  Keep(hold);
  for (int i = 0; i < ShownViews(); ++i) {
    const Handle<ItemViewBase>& view = views_[std::size_t(i)];
    if (view && !view->Object().ActiveSelf()) Activate(i);
  }
  for (const Handle<ItemViewBase>& view : std::exchange(scrolledIn_, {})) {
    if (view) view->Object().CountAsSeen();
  }
}

/// Those that went out of sight at one end come in at the other.
void DynamicListViewBase::MoveViews(int first) {
  std::erase_if(views_, &IsGone);
  const int by = first - std::exchange(first_, first), count = int(views_.size());
  built_ = window_->Count();
  // If the list has moved by as many rows as there are views, or more, no view keeps its item, and
  // they stay where they are.
  if (by != 0 && std::abs(by) < count) {
    const int place = views_.front()->GetTransform().SiblingIndex();
    // With views A B C D E and by 2, A and then B go to the last place: C D E A B. With by -2, E
    // and then D go to the first: D E A B C. The rotation below gives views_ the same order, so
    // the three others keep their items.
    for (int i = 0; i < std::abs(by); ++i) {
      Transform& moved =
          (by > 0 ? views_[std::size_t(i)] : views_[std::size_t(count - 1 - i)])->GetTransform();
      moved.SetSiblingIndex(by > 0 ? place + count - 1 : place);
    }
    std::rotate(views_.begin(), views_.begin() + (by > 0 ? by : count + by), views_.end());
  }
  sortedViews_ = views_;
  FillViews();
}

/// One entry's error does not keep the others from showing.
template <class Run>
void DynamicListViewBase::Safely(const ItemViewBase& view, const Run& run) {
  Guarded([&] { return view.Name() + " in " + Name(); }, run);
}

void DynamicListViewBase::Give(ItemViewBase& view, int item) {
  Safely(view, [&] { GiveItem(view, item); });
}

void DynamicListViewBase::ShowsOther(ItemViewBase& view) {
  // A press on the former item must not end as a click on the other one.
  if (EventSystem::current) EventSystem::current->ForgetPress(view.Object());
  isFollowing_ ? scrolledIn_.push_back(&view) : view.Object().CountAsNew();
}

void DynamicListViewBase::ProcessAt(int index) {
  // A copy, since Process may change views_ while it runs.
  const Handle<ItemViewBase> view = views_.at(std::size_t(index));
  // The index counts within the range: from_ 20, first_ 23 and view 2 give 5.
  if (view) Safely(*view, [&] { Process(*view, first_ - from_ + index); });
}

// What happens in here may refresh the list again. The later refresh has then done everything, and
// the rest of the earlier one repeats it.
void DynamicListViewBase::Fill(int refresh) {
  FillViews();
  // Their real sizes may leave room for more.
  constexpr int kRounds = 3;
  for (int i = 0; window_ && i < kRounds; ++i) {
    Keep(hold_);
    if (!window_->Update()) break;
    MoveViews(from_ + window_->First());
  }
  if (window_) Keep(hold_);
  ArrangeViews();
  TellState();
  // After all else but Finish, so that a view wakes with its item given and processed, and with
  // the list's state told.
  for (int i = 0; i < ShownViews(); ++i) Activate(i);
  Finish(refresh);
}

void DynamicListViewBase::FillViews() {
  UseViews();
  while (int(views_.size()) < built_) MakeView(int(views_.size()));
  for (int i = 0; i < ShownViews(); ++i) ProcessAt(i);
}

/// Only what is missing comes one by one: the rest stays, so that nothing blinks.
Task DynamicListViewBase::FillOneByOne(int refresh) {
  UseViews();
  for (int i = 0; i < built_ && refresh == refresh_; ++i) {
    const bool isNew = i >= int(views_.size());
    if (isNew) MakeView(i);
    if (refresh != refresh_) co_return;
    Activate(i);
    ProcessAt(i);
    // Five views and eight items make three waits; UseViews has given the five their items at
    // once.
    if (isNew) co_await Seconds(staggerTime);
  }
  if (refresh != refresh_) co_return;
  ArrangeViews();
  TellState();
  Finish(refresh);
}

void DynamicListViewBase::UseViews() {
  // First, since bookends stand in sortedViews_ without being in views_, and from the pool they
  // can serve again.
  RemoveBookends();
  std::erase_if(views_, &IsGone);
  std::erase_if(sortedViews_, &IsGone);
  if (HidesViews()) {
    for (int i = built_; i < int(views_.size()); ++i) Hide(*views_[std::size_t(i)]);
  } else {
    while (int(views_.size()) > built_) RemoveView(views_.back());
  }
  for (int i = 0; i < ShownViews(); ++i) {
    const Handle<ItemViewBase> view = views_[std::size_t(i)];
    if (view && view->madeOf_ == PrefabFor(first_ + i)) {
      Give(*view, first_ + i);
    } else {
      MakeView(i);
    }
  }
}

void DynamicListViewBase::MakeView(int index) {
  Handle<ItemViewBase> before;
  // NewView calls this before it is done, so that whatever runs in the meantime finds the view
  // listed.
  const Handle<ItemViewBase> view = NewView(first_ + index, [&](ItemViewBase& made) {
    if (index >= int(views_.size())) {
      views_.push_back(&made);
      sortedViews_.push_back(&made);
    } else {
      before = std::exchange(views_[std::size_t(index)], &made);
      std::replace(sortedViews_.begin(), sortedViews_.end(), before, Handle(&made));
    }
  });
  // This has to come before RemoveView, which takes the old view out of the container and its
  // place with it.
  if (before && view) {
    view->GetTransform().SetSiblingIndex(before->GetTransform().SiblingIndex());
  }
  RemoveView(before);
  if (view) Added(*view);
}

Handle<ItemViewBase> DynamicListViewBase::NewView(int item,
                                                  const std::function<void(ItemViewBase&)>& enter) {
  const Handle<ItemViewBase> prefab = PrefabFor(item);
  auto fits = [&](const Handle<ItemViewBase>& view) { return view && view->madeOf_ == prefab; };
  auto pooled = std::find_if(pool_.rbegin(), pool_.rend(), fits);
  if (pooled != pool_.rend()) {
    const Handle<ItemViewBase> view = *pooled;
    // next(pooled).base() is the plain iterator to the same element; pooled.base() alone would
    // point one further.
    pool_.erase(std::next(pooled).base());
    Give(*view, item);
    enter(*view);
    view->GetTransform().SetParent(Container, Transform::Keep::Local);
    return view;
  }
  Handle<ItemViewBase> view;
  SceneObject::Clone(prefab->Object(), Container, [&](SceneObject& copy) {
    view = ViewOn(copy);
    if (!view) throw std::logic_error(copy.name + " has no view that " + Name() + " can fill");
    view->madeOf_ = prefab;
    Give(*view, item);
    enter(*view);
  });
  return view;
}

Handle<ItemViewBase> DynamicListViewBase::PrefabOfClass(const std::type_info& type) const {
  auto fits = [&](const Handle<ItemViewBase>& prefab) {
    return prefab && prefab->ItemType() == type;
  };
  // From the back, so that of two templates for a class the later one wins. The class must be the
  // very same: a derived one without its own template gets ViewPrefab.
  auto found = std::find_if(specialisedViewPrefabs.rbegin(), specialisedViewPrefabs.rend(), fits);
  return found != specialisedViewPrefabs.rend() ? *found : ViewPrefab;
}

void DynamicListViewBase::Activate(int index) {
  const Handle<ItemViewBase> view = views_[std::size_t(index)];
  if (!view) return;
  if (HidesViews()) {
    if (Handle<Canvas> canvas = view->Object().Get<Canvas>()) canvas->SetEnabled(true);
  }
  view->Object().SetActive(true);
  if (view) Safely(*view, [&] { view->RunActivation(); });
}

/// A view with a canvas of its own stays active: it comes back without any work.
void DynamicListViewBase::Hide(ItemViewBase& view) {
  if (Handle<Canvas> canvas = view.Object().Get<Canvas>()) {
    canvas->SetEnabled(false);
  } else {
    view.Object().SetActive(false);
  }
  // -1 is no item, so a hidden view lets go of the one it had.
  Give(view, -1);
}

// Takes the handle by value: a reference to views_.back() would die with the element that is
// erased here.
void DynamicListViewBase::RemoveView(Handle<ItemViewBase> view) {
  if (!view) return;
  for (auto* list : {&views_, &sortedViews_}) {
    auto found = std::find(list->rbegin(), list->rend(), view);
    if (found != list->rend()) list->erase(std::next(found).base());
  }
  Removed(*view);
  SceneObject& object = view->Object();
  if (shouldPoolObjects) {
    pool_.push_back(view);
    object.SetActive(false);
  } else {
    object.Destroy();
  }
  // Leaves at once, so that child counts and sibling indices are right for the views that stay.
  object.GetTransform().SetParent({}, Transform::Keep::Local);
}

void DynamicListViewBase::ArrangeViews() {
  RemoveBookends();  // those of a refresh inside this one
  // With a window, views_ must keep the order of the items, which SortItems has set.
  if (defaultSorting && !window_) SortShownViews();
  if (addBookends) AddBookends();
}

/// Those that are hidden have no item to compare, and stay behind the others.
void DynamicListViewBase::SortShownViews() {
  const auto hidden = views_.begin() + ShownViews();
  std::vector<Handle<ItemViewBase>> sorted(views_.begin(), hidden);
  std::erase_if(sorted, &IsGone);
  if (!SortViews(sorted)) return;
  sorted.insert(sorted.end(), hidden, views_.end());
  sortedViews_ = std::move(sorted);
  for (int i = 0; i < int(sortedViews_.size()); ++i) {
    Transform& transform = sortedViews_[std::size_t(i)]->GetTransform();
    if (transform.SiblingIndex() != i) transform.SetSiblingIndex(i);
  }
}

void DynamicListViewBase::RemoveBookends() {
  for (const Handle<ItemViewBase>& view : std::exchange(bookends_, {})) RemoveView(view);
}

// Puts a copy of the last item before the first view, and one of the first item behind the last: A
// B C becomes C A B C A.
void DynamicListViewBase::AddBookends() {
  const int shown = std::min(ShownViews(), int(sortedViews_.size()));
  if (shown == 0) return;
  // Sorted views may stand in another order than the items, so the index comes from views_.
  auto itemOf = [&](const Handle<ItemViewBase>& view) {
    return first_ + int(std::find(views_.begin(), views_.end(), view) - views_.begin());
  };
  auto add = [&](int item, bool atStart) {
    const Handle<ItemViewBase> view = NewView(item, [&](ItemViewBase& made) {
      bookends_.push_back(&made);
      sortedViews_.insert(atStart ? sortedViews_.begin() : sortedViews_.end(), &made);
    });
    if (!view) return;
    view->GetTransform().SetSiblingIndex(atStart ? 0 : int(sortedViews_.size()) - 1);
    view->Object().SetActive(true);
    Added(*view);
  };
  const int first = itemOf(sortedViews_.front());
  const int last = itemOf(sortedViews_[std::size_t(shown - 1)]);
  add(last, true);
  add(first, false);
}

void DynamicListViewBase::TellState() {
  // Even with the same count the items may be others, and listeners must hear of it.
  if (ListSize == count_) {
    ListSize.MarkChanged();
  } else {
    ListSize = count_;
  }
  Overflowing = overflowing_;
  ShowOverflow();
  Empty = count_ == 0;
  RefreshHandlers();
  NetworkBusy = IsAnyItemBusy();
}

void DynamicListViewBase::ShowOverflow() {
  if (overflowing_ && !overflow_ && overflowPrefab) {
    overflow_ = SceneObject::Clone(*overflowPrefab, Container);
  }
  if (!overflow_) return;
  overflow_->SetActive(overflowing_);
  overflow_->GetTransform().SetSiblingIndex(overflowObjectFirst ? 0 : Container->ChildCount() - 1);
  if (!overflowing_) return;
  if (auto inner = overflow_->Get<DynamicListViewBase>()) GiveAllItems(*inner);
}

void DynamicListViewBase::Finish(int refresh) {
  if (refresh == refresh_) FinishedRefreshHandlers();
  // Those handlers may refresh again, and the rest then belongs to the later refresh.
  if (refresh != refresh_) return;
  if (window_ && scrollRect->vertical && scrollRect->VerticalPosition() < 0) {
    scrollRect->SetVerticalPosition(0);  // very many rows may have gone: no time to spring back
  }
  RestoreScrollPosition();
  savedPosition_.reset();
  Refreshing = false;
}

int DynamicListViewBase::ItemAt(int index) const {
  const bool isThere = index >= 0 && index < count_ && from_ + index < GetItemCount();
  return isThere ? from_ + index : -1;
}

void DynamicListViewBase::RefreshAllViews() {
  // By index, since a view's Refresh may change sortedViews_ and make iterators invalid.
  for (std::size_t i = 0; i < sortedViews_.size(); ++i) {
    if (sortedViews_[i]) sortedViews_[i]->Refresh();
  }
}

void DynamicListViewBase::ForceRemoveAllExistingViews() {
  // A refresh under way finds a newer number and will not reset Refreshing, so that is done here.
  ++refresh_;
  filling_.Stop();
  built_ = 0;
  if (window_) window_->Restart(0);
  UseViews();
  Refreshing = false;
}

void DynamicListViewBase::SaveScrollPosition() {
  if (!scrollRect) return;
  savedPosition_ =
      scrollRect->vertical ? scrollRect->VerticalPosition() : scrollRect->HorizontalPosition();
}

void DynamicListViewBase::ScrollTo(int item) {
  const int row = item - from_;
  if (!scrollRect || row < 0 || row >= count_) return;
  if (window_) {
    // Handed over as a function, since rows that get their real size can move the target during
    // the glide. It gives nothing once the row is gone.
    scrollRect->GlideTo({this, [this, row] {
                           return row < count_ ? std::optional(window_->PlaceOf(row))
                                               : std::nullopt;
                         }});
  } else if (row < int(views_.size()) && views_[std::size_t(row)]) {
    scrollRect->GlideTo(RectTransform::Of(*views_[std::size_t(row)]));
  }
}

int DynamicListViewBase::IndexAtScroll() const {
  const int last = (window_ ? count_ : int(sortedViews_.size())) - 1;
  // Gives -1 for an empty list, and 0 without a scroll view.
  if (!scrollRect || last < 0) return std::min(last, 0);
  const float way =
      scrollRect->vertical ? 1 - scrollRect->VerticalPosition() : scrollRect->HorizontalPosition();
  // Eleven rows and three tenths of the way: 0.3 * 10 gives row 3.
  return std::clamp(RoundToInt(way * float(last)), 0, last);
}

void DynamicListViewBase::RestoreScrollPosition() {
  if (!scrollRect || !savedPosition_) return;
  if (scrollRect->vertical) {
    scrollRect->SetVerticalPosition(*savedPosition_);
  } else {
    scrollRect->SetHorizontalPosition(*savedPosition_);
  }
}
