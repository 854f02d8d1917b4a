/*
 * Moves a content along the view's axes by finger, wheel, bars and glides, all of them through
 * Move. The calculations rest on SpanAlong, which measures the content in the view's space, and on
 * ToRest, which says how far it has to go to lie within its ends. OnDrag only places the content;
 * OnLateUpdate then measures the velocity from that movement, or else glides or runs on, and
 * finally updates the bars and tells of a new position. A press, the wheel, ResetScroll and
 * ScrollToEnd clear velocity and glide, or the next frame would go on with them.
 */
#include "engine/widgets/ScrollView.h"

#include <cmath>

#include "engine/input/EventSystem.h"
#include "engine/input/PointerEvents.h"
#include "engine/language/ScopedFlag.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/ScreenRay.h"

MEMBERS(ScrollView, content, horizontal, vertical, horizontalBar, verticalBar, elastic, elasticity,
        inertia, velocity, onValueChanged, onBeginDrag, onEndDrag, onPulledPastStart,
        onPulledPastEnd, NormalisedPosition, HorizontalPosition, VerticalPosition,
        SetNormalisedPosition, SetHorizontalPosition, SetVerticalPosition, ResetScroll, ScrollToEnd)

namespace {

constexpr auto kX = &Vector2::x, kY = &Vector2::y;
constexpr float kClose = 1e-4f;  // units

/// How far past its end a content follows a finger that has gone `distance` past it.
float Stretch(float distance, float room) {
  // The further the pull, the less the content follows, and it never gets as far as `room`: 100
  // units in a view of 400 become 55 * 400 / 455, about 48. The sign is kept.
  float pulled = distance * 0.55f;
  return room > 0 ? pulled * room / (room + std::abs(pulled)) : 0;
}

/// `back` is how far the content has to go to lie within its ends again.
void TellPulled(ScrollView& view, float back) {
  constexpr float kPulled = 1;  // units
  // Negative is past the start on both axes. The sign turns for vertical views because their start
  // is the upper end, where a content pulled down has to go back up.
  const float past = view.vertical ? -back : back;
  if (past < -kPulled) view.onPulledPastStart();
  if (past > kPulled) view.onPulledPastEnd();
}

}  // namespace

/// Where content and view lie along an axis, in the view's space.
struct ScrollView::Span {
  float start = 0, size = 0;  // of the content
  float viewStart = 0, viewSize = 0;
  float pivot = 0;  // the content's

  float Hidden() const { return size - viewSize; }
  /// How far the content has to move to lie within its ends.
  float ToRest() const {
    // A content that fits leaves its free room according to the pivot: with size 60 in a view of
    // 100, pivot 0 rests at the view's start and pivot 1 at 40 units from it.
    if (Hidden() <= 0) return viewStart - Hidden() * pivot - start;
    if (start > viewStart) return viewStart - start;
    // Positive for a gap at the right or upper end, 0 where there is no gap at all.
    return std::max(viewStart + viewSize - start - size, 0.0f);
  }
};

ScrollView::Span ScrollView::SpanAlong(Axis axis) const {
  const RectTransform& view = RectTransform::Of(*this);
  Rect area = view.LocalRect(), inner = content->LocalRect();
  // Through world space, so that a scaled content is measured in the view's units.
  const Matrix4 toView = view.LocalToWorld().Inverse() * content->LocalToWorld();
  Vector2 start = toView.Point(inner.Min()).XY(), end = toView.Point(inner.Max()).XY();
  return {start.*axis, (end - start).*axis, area.Min().*axis, area.Size().*axis,
          (*content->pivot).*axis};
}

float ScrollView::Position(Axis axis) const {
  float atStart = axis == kX ? 0 : 1;
  if (!content) return atStart;
  Span span = SpanAlong(axis);
  // With 300 units of content in a view of 100 and 50 of them hidden at the left, this is 50 / 200
  // = 0.25.
  if (span.Hidden() > kClose) return (span.viewStart - span.start) / span.Hidden();
  float pulled = -span.ToRest() / std::max(span.viewSize, 1.0f);
  // With nothing hidden there is no range to divide by, so the distance from rest counts in parts
  // of the view: 20 units too far left in a view of 100 give 1.2, 20 too far right give -0.2.
  return std::abs(pulled) < kClose ? atStart : pulled < 0 ? 1 - pulled : -pulled;
}

void ScrollView::SetPosition(Axis axis, float position) {
  if (!content) return;
  Span span = SpanAlong(axis);
  bool fits = span.Hidden() <= 0;
  // Position solved for the distance. The position is not clamped, so values beyond 0 and 1 put
  // the content past its ends; a content that fits goes to its rest whatever was asked.
  Move(axis, fits ? span.ToRest() : span.viewStart - position * span.Hidden() - span.start);
}

void ScrollView::ScrollToEnd() {
  velocity = {};
  StopGliding();
  vertical ? SetVerticalPosition(0) : SetHorizontalPosition(1);
}

bool ScrollView::IsAtEnd() const {
  // Wider than the file's own kClose, which it hides here: a content within one unit of the end
  // counts as there.
  constexpr float kClose = 1;  // units
  if (!content) return true;
  const Span span = SpanAlong(vertical ? kY : kX);
  const float before = span.viewStart - span.start;  // hidden at the left or below
  return (vertical ? before : span.Hidden() - before) <= kClose || span.Hidden() <= 0;
}

void ScrollView::Shift(Vector2 by) {
  content->SetLocalPosition(content->LocalPosition() + by);
  // Both remembered places move along: otherwise the next OnDrag would undo the shift, and
  // OnLateUpdate would take it for speed.
  contentAt_ += by;
  lastContentAt_ += by;
}

void ScrollView::SetNormalisedPosition(Vector2 position) {
  SetHorizontalPosition(position.x);
  SetVerticalPosition(position.y);
}

void ScrollView::ResetScroll() {
  velocity = {};
  StopGliding();
  if (horizontal) SetHorizontalPosition(0);
  if (vertical) SetVerticalPosition(1);
}

bool ScrollView::IsHeldByBar() const {
  return (horizontalBar && horizontalBar->IsPressed()) || (verticalBar && verticalBar->IsPressed());
}

void ScrollView::GlideTo(Callback<std::optional<Rect>()> part) {
  // RunOn pauses during a glide, so a velocity left here would come back to life after it.
  velocity = {};
  glidesTo_ = std::move(part);
  glided_ = 0;
}

void ScrollView::GlideTo(const Handle<RectTransform>& entry) {
  GlideTo({this, [this, entry] {
             // The handle is asked again in each frame; once it is empty, Glide gets nothing and
             // stops.
             return entry ? std::optional(entry->RectIn(*content)) : std::nullopt;
           }});
}

void ScrollView::Glide(float seconds) {
  constexpr float kGlide = 1;        // seconds
  constexpr float kSettling = 0.2f;  // what comes into sight may move the others
  const std::optional<Rect> part = glidesTo_();
  const float left = kGlide - glided_;
  glided_ += seconds;
  // After the glide's second the content still follows its target for a moment, then the glide
  // ends by itself.
  if (!part || glided_ > kGlide + kSettling) return StopGliding();
  const Matrix4 toView =
      RectTransform::Of(*this).LocalToWorld().Inverse() * content->LocalToWorld();
  const Vector2 away =
      RectTransform::Of(*this).LocalRect().Centre() - toView.Point(part->Centre()).XY();
  for (Axis axis : {kX, kY}) {
    if (!(axis == kX ? horizontal : vertical)) continue;
    const Span span = SpanAlong(axis);
    const float last = span.viewStart, first = last - span.Hidden();
    // The content's start may lie between `first` and `last`. Where the content fits these are
    // equal or swapped, which std::clamp does not allow, so it goes to rest instead.
    const float way = first >= last ? span.ToRest()
                                    : std::clamp(span.start + away.*axis, first, last) - span.start;
    // What is left of the way, spread over what is left of the time: with half a second left, a
    // frame of 0.1 covers a fifth. So a target that moves meanwhile is still reached on time, and
    // the last step covers the rest.
    Move(axis, left > seconds ? way * seconds / left : way);
  }
}

void ScrollView::Move(Axis axis, float distance) {
  // An infinite distance or one that is not a number would spoil the content's position for good.
  if (distance == 0 || !std::isfinite(distance)) return;
  Vector2 by;
  by.*axis = distance;
  content->SetLocalPosition(content->LocalPosition() + by);
}

void ScrollView::OnEnable() {
  BaseHookRuns<ScrollView, "OnEnable">();
  if (horizontalBar) Listen(horizontalBar->onValueChanged, &ScrollView::FollowHorizontalBar);
  if (verticalBar) Listen(verticalBar->onValueChanged, &ScrollView::FollowVerticalBar);
}

void ScrollView::OnDisable() {
  BaseHookRuns<ScrollView, "OnDisable">();
  velocity = {};
  StopGliding();
  // The flag falls before the event, so a listener already finds IsDragging false.
  if (std::exchange(dragging_, false)) onEndDrag();
}

void ScrollView::FollowHorizontalBar(float value) {
  // ShowBars is writing to the bar, clamped to 0 to 1. Followed, that would end glides and snap a
  // content at 1.2 back to 1.
  if (showingBars_) return;
  StopGliding();
  SetHorizontalPosition(value);
}

void ScrollView::FollowVerticalBar(float value) {
  if (showingBars_) return;
  StopGliding();
  SetVerticalPosition(value);
}

ScrollView* ScrollView::Outer() const {
  const SceneObject* around = Object().ParentObject();
  return around ? around->GetInParents<ScrollView>().get() : nullptr;
}

void ScrollView::OnPotentialDrag(PointerEventData&) {
  // The outer views stop as well, as OnBeginDrag may hand the drag on to them.
  for (ScrollView* view = this; view; view = view->Outer()) {
    view->velocity = {};
    view->StopGliding();
  }
}

bool ScrollView::HasMore(Axis axis) const {
  return content && (axis == kX ? horizontal : vertical) && SpanAlong(axis).Hidden() > kClose;
}

ScrollView* ScrollView::OuterWithMore(Axis axis) const {
  ScrollView* view = Outer();
  while (view && !view->HasMore(axis)) view = view->Outer();
  return view;
}

/// Null where the drag is this one's own.
ScrollView* ScrollView::OuterFor(Vector2 way) const {
  // Matters only to views with a single direction: moving by (3, -12) goes across a horizontal
  // one.
  const bool across = std::abs(horizontal ? way.y : way.x) > std::abs(horizontal ? way.x : way.y);
  if (horizontal != vertical && across) return Outer();
  const Axis axis = horizontal && std::abs(way.x) >= std::abs(way.y) ? kX : kY;
  // When no outer view has more to show either, the result is null and this view takes the drag,
  // if only to stretch.
  return HasMore(axis) ? nullptr : OuterWithMore(axis);
}

void ScrollView::OnBeginDrag(PointerEventData& data) {
  if (dragging_) return;  // by another finger
  // Where the press became a drag: the finger may have gone far beyond that within the frame.
  Vector2 way = data.position - data.pressPosition;
  if (ScrollView* outer = OuterFor(way)) {
    // The outer view becomes the dragged object and runs the same test, so it may pass the drag
    // further out.
    data.dragged = outer->Object();
    return outer->OnBeginDrag(data);
  }
  float threshold = EventSystem::current ? float(EventSystem::current->dragThreshold) : 0;
  // With a threshold of 10 and a finger already 60 away, the grab counts from 10, and OnDrag moves
  // the content by the other 50.
  Vector2 start = data.pressPosition + way.Normalised() * std::min(threshold, way.Length());
  std::optional<Vector2> finger = ScreenRay(start, *this).On(RectTransform::Of(*this));
  if (!content || !finger) return;
  dragging_ = true;
  finger_ = data.finger;
  grabbedAt_ = *finger;
  contentAt_ = lastContentAt_ = content->LocalPosition();
  onBeginDrag();
}

void ScrollView::OnDrag(PointerEventData& data) {
  std::optional<Vector2> finger = ScreenRay(data.position, *this).On(RectTransform::Of(*this));
  if (!dragging_ || data.finger != finger_ || !content || !finger) return;
  // Reckoned from the grab, not from the last frame, so that the stretching below does not add up
  // from one event to the next.
  Vector2 wanted = contentAt_.XY() + *finger - grabbedAt_;
  for (Axis axis : {kX, kY}) {
    if (!(axis == kX ? horizontal : vertical)) continue;
    Move(axis, (wanted - content->LocalPosition().XY()).*axis);
    Span span = SpanAlong(axis);
    float back = span.ToRest();
    // The content stands at the full distance now. It goes back to its end and out again by the
    // stretched part: from 100 past to about 48 in a view of 400.
    Move(axis, elastic ? back + Stretch(-back, span.viewSize) : back);
  }
}

void ScrollView::OnEndDrag(PointerEventData& data) {
  if (!dragging_ || data.finger != finger_) return;
  dragging_ = false;
  // Measured before the event, whose listeners may move the content.
  const float back = content ? SpanAlong(vertical ? kY : kX).ToRest() : 0;
  onEndDrag();
  TellPulled(*this, back);
}

void ScrollView::OnScroll(PointerEventData& data) {
  constexpr float kStep = 60;  // units for each notch of the wheel
  if (!content) return;
  // If no outer view has more, this one goes on, so that a pull at its end is still told.
  if (!HasMore(kX) && !HasMore(kY)) {
    const ScrollView* outer = OuterWithMore(data.scroll.x != 0 ? kX : kY);
    if (outer) return void(PointerEvents::Send(outer->Object(), &ScrollHandler::OnScroll, data));
  }
  velocity = {};
  StopGliding();
  bool turned = horizontal && !vertical && data.scroll.x == 0;  // most wheels turn one way only
  // A notch of 1 moves a vertical content by -60 and a horizontal one by +60, in both cases
  // towards the start.
  Vector2 by = (turned ? Vector2{-data.scroll.y, 0} : data.scroll) * -kStep;
  float pulled = 0;
  for (Axis axis : {kX, kY}) {
    if (!(axis == kX ? horizontal : vertical)) continue;
    Move(axis, by.*axis);
    const float back = SpanAlong(axis).ToRest();
    // ToRest has then undone the whole step: at the top, -60 is answered by +60.
    Move(axis, back);
    // At an end already, whoever turns on pulls the content past that.
    const bool hasStayed = std::abs(by.*axis + back) < 1;
    if (hasStayed && axis == (vertical ? kY : kX)) pulled = back;
  }
  TellPulled(*this, pulled);
}

/// Let go, the content springs back from past an end, or runs on and comes to rest.
void ScrollView::RunOn(Axis axis, float seconds) {
  constexpr float kSlowing = 0.135f;  // what is left of the velocity after a second
  constexpr float kStill = 1;         // units, and units per second
  float& speed = velocity.*axis;
  float back = SpanAlong(axis).ToRest();
  if (back != 0 && elastic && elasticity > 0) {
    // A critically damped spring, solved exactly for the frame's length, so it behaves alike at
    // any frame rate. With elasticity 0.1, a content at rest 10 units past its end is about 7.4
    // past after 0.05 seconds.
    float pull = 2 / elasticity, fading = std::exp(-pull * seconds);
    float away = -back, rush = speed + pull * away;
    float next = (away + rush * seconds) * fading;
    speed = (speed - pull * rush * seconds) * fading;
    bool still = std::abs(next) < kStill / 10 && std::abs(speed) < kStill;
    if (still) speed = 0;
    return Move(axis, still ? back : next - away);
  }
  speed = inertia ? speed * std::pow(kSlowing, seconds) : 0;
  if (std::abs(speed) < kStill) speed = 0;
  Move(axis, speed * seconds);
  // An elastic content may run past its end; the spring above catches it in the next frame.
  if (elastic && elasticity > 0) return;
  back = SpanAlong(axis).ToRest();
  if (back != 0) speed = 0;
  Move(axis, back);
}

void ScrollView::OnLateUpdate() {
  BaseHookRuns<ScrollView, "OnLateUpdate">();
  float seconds = Clock::RealDeltaTime();
  if (!content || seconds <= 0) return;
  if (dragging_) {
    Vector2 now = (content->LocalPosition() - lastContentAt_).XY() / seconds;
    // Smoothed over several frames, a fifth of the new speed at 0.02 seconds each. A finger that
    // rests before it lets go thus leaves little to run on with.
    velocity = Vector2::Lerp(velocity, now, std::min(seconds * 10, 1.0f));
  } else if (glidesTo_) {
    Glide(Clock::TouchDeltaTime());
  } else {
    if (horizontal) RunOn(kX, seconds);
    if (vertical) RunOn(kY, seconds);
  }
  lastContentAt_ = content->LocalPosition();
  ShowBars();
  Vector2 position = NormalisedPosition();
  // The first position is only remembered, not told.
  bool first = !told_;
  if (std::exchange(told_, position) != position && !first) onValueChanged(position);
}

void ScrollView::ShowBars() {
  constexpr float kShortest = 0.08f;  // so that a finger can still grab it
  constexpr float kRounding = 0.01f;  // units
  ScopedFlag showing(showingBars_);
  for (Axis axis : {kX, kY}) {
    ScrollBar* bar = axis == kX ? horizontalBar.get() : verticalBar.get();
    if (!bar) continue;
    Span span = SpanAlong(axis);
    // A part of 1 makes the bar hide its handle, and the tolerance keeps rounding from showing it.
    float part = span.Hidden() > kRounding ? span.viewSize / span.size : 1;
    bar->size = std::clamp(part, kShortest, 1.0f);
    bar->value = std::clamp(Position(axis), 0.0f, 1.0f);
  }
}
