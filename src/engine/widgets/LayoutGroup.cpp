/*
 * Collects layouts that have changed and works them out together, from the outermost inwards.
 * MarkChanged forgets the measured size of a layout and of those around it and puts them on the
 * waiting list, which UpdateAll goes through in rounds. Update runs for the widths of a whole tree
 * and then for the heights, as the height of a wrapped text depends on its width. It sizes its own
 * rectangle where that is asked for, has Arrange place the children, and goes on into inner
 * layouts that wait. Sizes come the opposite way: Preferred calls Measure, which can ask a child's
 * layout for its own Preferred through Wish.
 */
#include "engine/widgets/LayoutGroup.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/language/ScopedFlag.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Log.h"
#include "engine/values/EnumInfo.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/LayoutElement.h"

MEMBERS(LayoutGroup, padding, alignment, fitWidth, fitHeight, margin, PreferredWidth,
        PreferredHeight)
ENUM_MEMBERS(TextAlignment, UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre,
             MiddleRight, LowerLeft, LowerCentre, LowerRight)

template <>
void ContentOfValue<Padding>::Load(Padding& field, const ContentValue& value) {
  std::vector<int> edges;
  Content<std::vector<int>>::Load(edges, value);
  if (edges.size() != 4) value.Fail("expected 4 numbers");
  field = {edges[0], edges[1], edges[2], edges[3]};
}

namespace {

constexpr auto kX = &Vector2::x, kY = &Vector2::y;
constexpr float kUnknown = std::numeric_limits<float>::quiet_NaN();

/// Layouts that wait. One that has changed is here together with those around it.
Global<std::vector<LayoutGroup*>> waiting, inThisRound;
// While it is set, UpdateAll returns at once, so Measure and Arrange can call Children() without
// starting another update.
Global<bool> updating;
// Starts at 1 because 0 in changedFor_ means that the layout does not wait.
Global<int> pass(1);

/// Its own size depends on that of a parent whose size has changed.
void MarkStretched(const RectTransform& rect) {
  if (rect.roles.layout) rect.roles.layout->MarkChanged();
  for (int i = 0; i < rect.ChildCount(); ++i) {
    const RectTransform* child = rect.Child(i).AsRect();
    if (!child) continue;
    LayoutGroup* layout = child->roles.layout;
    // Anchors that lie apart tie the child's size to its parent's, so the search goes on below it.
    // With joined anchors only a margin does so, through MostRoom.
    if (*child->anchorMin != *child->anchorMax)
      MarkStretched(*child);
    else if (layout && layout->margin >= 0)
      layout->MarkChanged();
  }
}

}  // namespace

// Hands RectTransform the entry points as function pointers during static initialisation. The
// comma operator gives the constant its value.
[[maybe_unused]] static const bool kLayoutsKnown =
    (RectTransform::layouts = {.update = &LayoutGroup::UpdateChanged,
                               .markChanged = [](LayoutGroup& layout) { layout.MarkChanged(); },
                               .markResized = &LayoutGroup::MarkResized},
     true);

Global<int> LayoutGroup::updates;
Global<bool> LayoutGroup::anyChanged_;

void LayoutGroup::OnEnable() {
  BaseHookRuns<LayoutGroup, "OnEnable">();
  RectTransform::Of(*this).roles.layout = this;
  MarkChanged();
}

void LayoutGroup::OnDisable() {
  BaseHookRuns<LayoutGroup, "OnDisable">();
  RectTransform::Of(*this).roles.layout = nullptr;
  // The list holds bare pointers, so a layout leaves it here. With changedFor_ at 0 it can be
  // queued again once enabled.
  std::erase(waiting, this);
  changedFor_ = 0;
  MarkWish(RectTransform::Of(*this));
}

LayoutGroup* LayoutGroup::Outer() const {
  const RectTransform& rect = RectTransform::Of(*this);
  const Transform* parent = rect.Parent().get();
  const RectTransform* around = parent ? parent->AsRect() : nullptr;
  bool excepted = rect.roles.element && rect.roles.element->ignoresLayout;
  return around && !excepted ? around->roles.layout : nullptr;
}

void LayoutGroup::MarkChanged() {
  // A setting can change while the layout is not the one in its rectangle's roles; then there is
  // nothing to work out.
  if (RectTransform::Of(*this).roles.layout != this) return;
  for (LayoutGroup* group = this; group; group = group->Outer()) {
    group->preferred_ = {kUnknown, kUnknown};
    // The pass number keeps a layout from being queued twice. The loop still climbs to the
    // outermost, since each size measured on the way up is out of date.
    if (std::exchange(group->changedFor_, pass) != pass) waiting.push_back(group);
  }
  anyChanged_ = true;
}

void LayoutGroup::MarkWish(const RectTransform& child) {
  const Transform* parent = child.Parent().get();
  const RectTransform* around = parent ? parent->AsRect() : nullptr;
  if (around && around->roles.layout) around->roles.layout->MarkChanged();
}

void LayoutGroup::MarkResized(const RectTransform& rect) {
  if (!updating) MarkWish(rect);  // otherwise it is the layout around it that resizes it
  MarkStretched(rect);
}

void LayoutGroup::UpdateAll() {
  if (updating) return;
  ScopedFlag now(updating);
  // A layout may resize others that stand deeper, which then wait for the next round.
  constexpr int kRounds = 10;
  // The bound ends the work where layouts keep changing one another.
  for (int round = 0; round < kRounds && !waiting.empty(); ++round) {
    inThisRound.swap(waiting);  // both keep their memory
    waiting.clear();
    for (LayoutGroup* group : inThisRound) {
      if (group->changedFor_ != pass || group->Outer()) continue;  // the outer one updates it
      Guarded([&] { return group->Name() + ", layout"; },
              [&] {
                group->Update(kX);
                group->Update(kY);
              });
    }
  }
  // A layout that failed still carries the old number, say 7. With pass at 8 the two differ, so
  // its next MarkChanged queues it again.
  ++pass;  // what failed waits for its next change
  waiting.clear();
  anyChanged_ = false;
}

void LayoutGroup::Update(Axis axis) {
  RectTransform& rect = RectTransform::Of(*this);
  if (axis == kX) CollectChildren();
  Vector2 size = rect.Size();
  // Only an outermost layout sizes itself; an inner one gets its size from the layout around it.
  if (!Outer() && (axis == kX ? fitWidth : fitHeight)) {
    size.*axis = std::min(Preferred(axis), MostRoom(axis));
    rect.SetSize(size);
  }
  Vector2 edges(float(padding->left + padding->right), float(padding->bottom + padding->top));
  Arrange(axis, size.*axis - edges.*axis);
  for (const Handle<RectTransform>& child : children_) {
    LayoutGroup* inner = child->roles.layout;
    // Comes after Arrange, which has just given the inner layouts the size they work with.
    if (inner && inner->changedFor_ == pass) inner->Update(axis);
  }
  // The layout keeps waiting after the widths, or the outer one would skip it when it comes to the
  // heights.
  if (axis == kX) return;
  changedFor_ = 0;
  ++updates;
}

void LayoutGroup::CollectChildren() const {
  children_.clear();
  const Transform& parent = GetTransform();
  for (int i = 0; i < parent.ChildCount(); ++i) {
    Transform& child = parent.Child(i);
    RectTransform* rect = child.AsRect();
    if (!rect || !child.Object().ActiveSelf() || child.Object().Destroyed()) continue;
    if (rect->roles.element && rect->roles.element->ignoresLayout) continue;
    children_.push_back(rect);
  }
}

// The element's wish goes first, then the layout's, then the graphic's; a negative one passes the
// question on. An empty result means that nothing states a size, and the caller chooses.
std::optional<float> LayoutGroup::Wish(const RectTransform& child, Axis axis) {
  const RectTransform::Roles& roles = child.roles;
  if (roles.element) {
    float wish = axis == kX ? roles.element->preferredWidth : roles.element->preferredHeight;
    if (wish >= 0) return wish;
  }
  if (roles.layout) return roles.layout->Preferred(axis);
  if (!roles.graphic) return {};
  return axis == kX ? roles.graphic->PreferredWidth() : roles.graphic->PreferredHeight();
}

// Measures once and keeps the result until MarkChanged resets it to not a number. Children that
// need 100 with a padding of 8 and 12 give 120.
float LayoutGroup::Preferred(Axis axis) const {
  if (std::isnan(preferred_.*axis)) {
    CollectChildren();
    Vector2 edges(float(padding->left + padding->right), float(padding->bottom + padding->top));
    preferred_.*axis = Measure(axis) + edges.*axis;
  }
  return preferred_.*axis;
}

float LayoutGroup::MostRoom(Axis axis) const {
  const Transform* parent = GetTransform().Parent().get();
  const RectTransform* around = parent ? parent->AsRect() : nullptr;
  if (margin < 0 || !around) return std::numeric_limits<float>::infinity();
  // A parent 400 wide with a margin of 20 leaves 360.
  return around->Size().*axis - 2 * margin;
}

const std::vector<Handle<RectTransform>>& LayoutGroup::Children() const {
  UpdateChanged();
  return children_;
}

float LayoutGroup::PreferredWidth() const {
  UpdateChanged();
  return Preferred(kX);
}

float LayoutGroup::PreferredHeight() const {
  UpdateChanged();
  return Preferred(kY);
}

float LayoutGroup::Before(Axis axis, float freeRoom) const {
  // The alignments count in rows of three: number 5 is column 2, row 1, so of 40 free, all 40 go
  // before the children across and 20 go above them.
  int column = int(*alignment) % 3, row = int(*alignment) / 3;
  return freeRoom * float(axis == kX ? column : row) / 2;
}

void LayoutGroup::PlaceChild(RectTransform& child, Axis axis, float start, float size) {
  // The anchors go to the upper left corner, where the places are counted from.
  Vector2 corner = *child.anchorMin, extent = *child.sizeDelta, place = *child.anchoredPosition;
  // Only the given axis changes, as the other one is settled in its own run. Joined anchors make
  // sizeDelta the size itself.
  corner.*axis = axis == kX ? 0 : 1;
  extent.*axis = size;
  // Heights count downwards from the top, hence the minus: padding 10, start 30, size 20 and a
  // pivot in the middle give -(10 + 30 + 10) = -50.
  place.*axis = axis == kX ? float(padding->left) + start + size * child.pivot->x
                           : -(float(padding->top) + start + size * (1 - child.pivot->y));
  Vector2 far = *child.anchorMax;
  far.*axis = corner.*axis;
  child.anchorMin = corner;
  child.anchorMax = far;
  child.sizeDelta = extent;
  child.anchoredPosition = place;
}
