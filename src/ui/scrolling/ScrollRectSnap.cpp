/*
 * Moves a scroll view so that it settles on one page, by a small state machine that OnLateUpdate
 * runs each frame. A drag sets Dragged; its end leads to RunsOn, until the view is slow, or
 * straight to SetPage, which starts Glides; Glide ends in Jump, which sets Rest and calls Arrived.
 * Choose alone writes CurrentPage here, and brings the buttons, the marks and the listeners in
 * line with it. Pages are measured from the layout anew each time, and positions run from 0 to 1,
 * with 1 at the top of a vertical view.
 */
#include "ui/scrolling/ScrollRectSnap.h"

#include <algorithm>
#include <cmath>

#include "engine/language/Numbers.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"

MEMBERS(ScrollRectSnap, CurrentPage, OnPageChanged, startingPage, EnableScroll, OnEndDragLerpToPage,
        CentrePagesToLayout, SnapSpeed, threshold, Pagination, PreviousPageButton, NextPageButton,
        SetPage, NextPage, PreviousPage, ResetPages)

namespace {

constexpr float kClose = 0.5f;       // units from its place
constexpr float kSlow = 200;         // units per second
constexpr float kLeftAlone = 0.25f;  // seconds, after the scroll bar or the wheel has moved it

}  // namespace

void ScrollRectSnap::OnEnable() {
  BaseHookRuns<ScrollRectSnap, "OnEnable">();
  scrollRect_ = Object().Get<ScrollView>();
  Listen(scrollRect_->onBeginDrag, &ScrollRectSnap::BeginDrag);
  Listen(scrollRect_->onEndDrag, &ScrollRectSnap::EndDrag);
  if (Pagination) CanvasGroup::LetTouchesThrough(*Pagination);
  // With no pages counted yet, the next OnLateUpdate that finds some calls ResetPages, which
  // brings up startingPage.
  count_ = 0;
}

void ScrollRectSnap::OnDisable() {
  BaseHookRuns<ScrollRectSnap, "OnDisable">();
  state_ = State::Rest;
  startingPage = CurrentPage;  // it comes back as it was left
}

bool ScrollRectSnap::Dragging() const { return state_ == State::Dragged; }

bool ScrollRectSnap::IsVertical() const { return scrollRect_->vertical; }

const std::vector<Handle<RectTransform>>& ScrollRectSnap::Pages() const {
  static const std::vector<Handle<RectTransform>> kNone;
  const Handle<LayoutGroup> layout = scrollRect_ && scrollRect_->content
                                         ? scrollRect_->content->Object().Get<LayoutGroup>()
                                         : nullptr;
  return layout ? layout->Children() : kNone;
}

int ScrollRectSnap::PageCount() const { return static_cast<int>(Pages().size()); }

std::optional<int> ScrollRectSnap::PageOf(const Transform& entry) const {
  const auto& pages = Pages();
  const auto found = std::find(pages.begin(), pages.end(), entry.AsRect());
  if (found == pages.end()) return {};
  return int(found - pages.begin());
}

float ScrollRectSnap::PositionOf(int page) const {
  const Handle<RectTransform>& entry = Pages().at(std::size_t(page));
  const Rect place = entry->RectIn(*scrollRect_->content);
  const Vector2 least = place.Min(), most = place.Max();
  const Rect whole = scrollRect_->content->LocalRect();
  const Vector2 view = RectTransform::Of(*scrollRect_).Size();

  // From the content's first edge to that of the view.
  const bool vertical = IsVertical();
  float before = vertical ? whole.Max().y - most.y : least.x - whole.Min().x;
  const float size = vertical ? most.y - least.y : most.x - least.x;
  const float room = vertical ? view.y : view.x;
  // In a view 300 wide over content of 1000, a page from 400 to 600 gives 400 + (200 - 300) / 2 =
  // 350, and 350 of the 700 hidden units make 0.5.
  if (CentrePagesToLayout) before += (size - room) / 2;
  const float hidden = (vertical ? whole.Size().y : whole.Size().x) - room;
  const float along = hidden > 0 ? std::clamp(before / hidden, 0.0f, 1.0f) : 0;
  return vertical ? 1 - along : along;
}

float ScrollRectSnap::Position() const {
  return IsVertical() ? scrollRect_->VerticalPosition() : scrollRect_->HorizontalPosition();
}

void ScrollRectSnap::SetPosition(float position) {
  scrollRect_->velocity = {};
  if (IsVertical()) {
    scrollRect_->SetVerticalPosition(position);
  } else {
    scrollRect_->SetHorizontalPosition(position);
  }
}

float ScrollRectSnap::DistanceTo(int page) const {
  const Vector2 hidden = scrollRect_->content->Size() - RectTransform::Of(*scrollRect_).Size();
  return (PositionOf(page) - Position()) * std::max(IsVertical() ? hidden.y : hidden.x, 0.0f);
}

int ScrollRectSnap::Nearest() const {
  int nearest = 0;
  float least = std::numeric_limits<float>::max();
  for (int page = 0; page < PageCount(); ++page) {
    const float distance = std::abs(DistanceTo(page));
    if (distance < least) {
      least = distance;
      nearest = page;
    }
  }
  return nearest;
}

/// One page on at most, where it was pushed far or fast enough.
int ScrollRectSnap::AfterPush() const {
  const int from = std::clamp(grabbedPage_, 0, PageCount() - 1);
  const bool vertical = IsVertical();
  const Vector2 size = Pages()[std::size_t(from)]->Size();
  const float page = std::max(vertical ? size.y : size.x, 1.0f);
  // Towards the later pages: up, or to the left.
  const float moved = vertical ? DistanceTo(from) : -DistanceTo(from);
  const float speed = vertical ? scrollRect_->velocity.y : -scrollRect_->velocity.x;
  // Half a second of the present speed counts as way. A page of 200 units pushed by 40 at 100
  // units per second makes 0.2 + 0.25 = 0.45, which is above a threshold of 0.3 and leads on.
  const float way = moved / page + speed / page / 2;
  if (std::abs(moved) >= page) return Nearest();
  // This may be one before the first page or one after the last; SetPage clamps it.
  return way > threshold ? from + 1 : way < -threshold ? from - 1 : from;
}

void ScrollRectSnap::EndDrag() {
  state_ = State::Rest;
  if (!OnEndDragLerpToPage || PageCount() == 0) return;
  if (EnableScroll) {
    state_ = State::RunsOn;
  } else {
    SetPage(AfterPush());
  }
}

/// Less than a notch only moves the view, as touchpads do.
void ScrollRectSnap::OnScroll(PointerEventData& data) {
  const bool isAcross = !IsVertical() && data.scroll.x != 0;
  const int notches = RoundToInt(isAcross ? data.scroll.x : -data.scroll.y);
  if (!OnEndDragLerpToPage || notches == 0) return;
  // Counted from the target during a glide, so quick notches add up: on the way to 3, two more
  // lead to 5.
  SetPage((state_ == State::Glides ? target_ : CurrentPage) + notches);
}

void ScrollRectSnap::SetPage(int page) {
  if (!ActiveAndEnabled() || PageCount() == 0) {
    // Kept unclamped, as the pages may not be there yet; ResetPages takes it up and falls back to
    // the first page if it is too large.
    startingPage = page;
    return;
  }
  target_ = std::clamp(page, 0, PageCount() - 1);
  state_ = State::Glides;
  Choose(target_);
  // With a speed of 0, Glide would leave the whole way over each frame and never arrive.
  if (SnapSpeed <= 0) Jump(target_);
}

void ScrollRectSnap::ResetPages() {
  if (PageCount() == 0) return;
  LeaveRoomAtTheEnds();
  Jump(startingPage < PageCount() ? startingPage : 0);
}

void ScrollRectSnap::Jump(int page) {
  target_ = std::clamp(page, 0, PageCount() - 1);
  SetPosition(PositionOf(target_));
  state_ = State::Rest;
  seen_ = Position();
  Choose(target_);
  if (IsAtRest()) Arrived(target_);  // whoever heard of it may have led it on
}

void ScrollRectSnap::LeaveRoomAtTheEnds() {
  if (!CentrePagesToLayout) return;
  LayoutGroup& layout = *scrollRect_->content->Object().Get<LayoutGroup>();
  const Vector2 view = RectTransform::Of(*scrollRect_).Size();
  // A view 300 wide and a first page of 200 need 50 in front of it to centre it. There has to be
  // at least one page here, which both callers check.
  const Vector2 first = (view - Pages().front()->Size()) * 0.5f;
  const Vector2 last = (view - Pages().back()->Size()) * 0.5f;
  Padding padding = *layout.padding;
  if (IsVertical()) {
    padding.top = std::max(int(first.y), 0);
    padding.bottom = std::max(int(last.y), 0);
  } else {
    padding.left = std::max(int(first.x), 0);
    padding.right = std::max(int(last.x), 0);
  }
  layout.padding = padding;
}

void ScrollRectSnap::OnLateUpdate() {
  BaseHookRuns<ScrollRectSnap, "OnLateUpdate">();
  const int before = std::exchange(count_, PageCount());
  if (count_ == 0) return;
  if (before == 0) return ResetPages();
  // Added or removed entries can shift the others, so the padding is worked out again and the
  // current page put back in place, or the last one if there are fewer now.
  if (before != count_ && state_ != State::Dragged) {
    LeaveRoomAtTheEnds();
    return Jump(CurrentPage);
  }
  const bool isHeld = scrollRect_->IsHeldByBar();
  if (isHeld) state_ = State::Rest;
  const Vector2 velocity = scrollRect_->velocity;
  switch (state_) {
    case State::Glides:
      return Glide();
    case State::Dragged:
      Choose(Nearest());
      break;
    case State::RunsOn:
      Choose(Nearest());
      if (std::abs(IsVertical() ? velocity.y : velocity.x) < kSlow) SetPage(CurrentPage);
      break;
    case State::Rest:
      // The time starts again with each movement, so that whoever moves the view can finish before
      // the nearest page is sought.
      unmovedFor_ = Position() == seen_ && !isHeld ? unmovedFor_ + Clock::TouchDeltaTime() : 0;
      if (OnEndDragLerpToPage && unmovedFor_ >= kLeftAlone &&
          std::abs(DistanceTo(CurrentPage)) > kClose) {
        SetPage(Nearest());
      }
  }
  seen_ = Position();
}

void ScrollRectSnap::Glide() {
  const float goal = PositionOf(target_);
  // Exponential, so the pace doesn't depend on the frame rate: at a SnapSpeed of 7.5, a frame of
  // 1/60 s leaves exp(-0.125), about 0.88 of the way.
  const float left = std::exp(-SnapSpeed * Clock::TouchDeltaTime());
  SetPosition(goal + (Position() - goal) * left);
  if (std::abs(DistanceTo(target_)) <= kClose) Jump(target_);
}

void ScrollRectSnap::Choose(int page) {
  const bool isNew = CurrentPage != page;
  CurrentPage = page;
  // During a drag this stays the page it began on, from which AfterPush measures.
  if (state_ != State::Dragged) grabbedPage_ = page;
  if (PreviousPageButton) PreviousPageButton->SetActive(page > 0);
  if (NextPageButton) NextPageButton->SetActive(page < PageCount() - 1);
  if (Pagination) {
    const Transform& marks = Pagination->GetTransform();
    for (int i = 0; i < marks.ChildCount(); ++i) {
      if (auto mark = marks.Child(i).Object().Get<Toggle>()) mark->on = i == page;
    }
  }
  // Raised last, when the buttons and marks already fit the new page, since a listener may call
  // SetPage from here.
  if (isNew) OnPageChanged(page);
}
