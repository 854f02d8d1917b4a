/*
 * Works out a widget's size and position from its anchors, pivot, sizeDelta and anchoredPosition,
 * measured against the parent's rectangle. Asking for the size first runs the layouts.update hook,
 * which may change these very fields, so the other methods ask for it before they read positions
 * or matrices. Changed properties come back through OnChanged, which marks the transform as moved
 * and tells the layouts of a new size.
 */
#include "engine/objects/RectTransform.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(RectTransform, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)

constinit RectTransform::Layouts RectTransform::layouts{};

RectTransform& RectTransform::Of(const Component& component) {
  RectTransform* rect = component.GetTransform().AsRect();
  if (!rect) ThrowMissing(typeid(RectTransform));
  return *rect;
}

Rect RectTransform::ParentRect() const {
  auto parent = Parent();
  const RectTransform* rect = parent ? parent->AsRect() : nullptr;
  return rect ? rect->LocalRect() : Rect{};
}

// Anchors at 0.25 and 0.75 in a parent 400 wide span 200; equal anchors span nothing, whatever the
// parent's size.
Vector2 RectTransform::SizeBetweenAnchors() const {
  if (*anchorMin == *anchorMax) return {};
  return ParentRect().Size() * (*anchorMax - *anchorMin);
}

Vector2 RectTransform::Size() const {
  if (layouts.update) layouts.update();
  return SizeBetweenAnchors() + *sizeDelta;
}

Rect RectTransform::LocalRect() const {
  Vector2 size = Size();
  return {-pivot->x * size.x, -pivot->y * size.y, size.x, size.y};
}

Rect RectTransform::RectIn(const Transform& space) const {
  const Rect own = LocalRect();  // first: it may move the rectangle
  const Matrix4 toSpace = space.LocalToWorld().Inverse() * LocalToWorld();
  return Rect::Between(toSpace.Point(own.Min()).XY(), toSpace.Point(own.Max()).XY());
}

// The reverse of Size: with anchors 0 and 1 in a parent 400 wide, a size of 300 needs a sizeDelta
// of -100.
void RectTransform::SetSize(Vector2 size) { sizeDelta = size - SizeBetweenAnchors(); }

Vector2 RectTransform::OffsetMin() const { return *anchoredPosition - *sizeDelta * *pivot; }
Vector2 RectTransform::OffsetMax() const {
  return *anchoredPosition + *sizeDelta * (Vector2{1, 1} - *pivot);
}

// Offsets 10 and -10 with a pivot of 0.5 give a sizeDelta of -20 and an anchoredPosition of 0,
// from which OffsetMin yields 10 again.
void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
  sizeDelta = max - min;
  anchoredPosition = min + (max - min) * *pivot;
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
  Rect r = LocalRect();  // first: it may move the rectangle
  const Matrix4& world = LocalToWorld();
  return {world.Point({r.x, r.y}), world.Point({r.x, r.Max().y}), world.Point(r.Max()),
          world.Point({r.Max().x, r.y})};
}

Vector2 RectTransform::AnchorPoint() const {
  Rect parent = ParentRect();
  // The pivot also picks the point between the anchors: 0.25 between anchors 0 and 1 lies a
  // quarter across the parent.
  Vector2 between = *anchorMin + (*anchorMax - *anchorMin) * *pivot;
  return parent.Min() + parent.Size() * between;
}

Vector3 RectTransform::LocalPosition() const {
  Vector2 anchor = AnchorPoint();  // first: it may change the position between the anchors
  return {anchor + *anchoredPosition + *shift, depth_};
}

void RectTransform::SetLocalPosition(Vector3 position) {
  // The depth is a plain float and no Property, so nothing else would report its change.
  if (depth_ != position.z) {
    depth_ = position.z;
    MarkMoved();
  }
  // Takes off what LocalPosition adds, shift included, so that the position reads back as it was
  // set.
  anchoredPosition = position.XY() - AnchorPoint() - *shift;
}

void RectTransform::OnChanged(const void* property) {
  MarkMoved();
  // These two leave the size alone; the others can affect size or alignment, so layouts hear of
  // them.
  const bool moved = property == &anchoredPosition || property == &shift;
  if (!moved && layouts.markResized) layouts.markResized(*this);
}

void RectTransform::OnChildrenChanged() {
  if (roles.layout) layouts.markChanged(*roles.layout);
}

void RectTransform::CopyPlacement(const Transform& from) {
  Transform::CopyPlacement(from);
  // MEMBERS does not list the depth, so copying the fields would miss it.
  depth_ = static_cast<const RectTransform&>(from).depth_;
}
