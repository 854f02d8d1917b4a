#include "engine/objects/RectTransform.h"

#include "engine/objects/Members.h"

MEMBERS(RectTransform, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)

Rect RectTransform::ParentRect() const {
  auto* parent = dynamic_cast<RectTransform*>(Parent().get());
  return parent ? parent->LocalRect() : Rect{};
}

Vector2 RectTransform::Size() const {
  return ParentRect().Size() * (*anchorMax - *anchorMin) + *sizeDelta;
}

Rect RectTransform::LocalRect() const {
  Vector2 size = Size();
  return {-pivot->x * size.x, -pivot->y * size.y, size.x, size.y};
}

void RectTransform::SetSize(Vector2 size) {
  sizeDelta = size - ParentRect().Size() * (*anchorMax - *anchorMin);
}

Vector2 RectTransform::OffsetMin() const { return *anchoredPosition - *sizeDelta * *pivot; }
Vector2 RectTransform::OffsetMax() const {
  return *anchoredPosition + *sizeDelta * (Vector2{1, 1} - *pivot);
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
  sizeDelta = max - min;
  anchoredPosition = min + (max - min) * *pivot;
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
  Rect r = LocalRect();
  const Matrix4& world = LocalToWorld();
  return {world.Point({r.x, r.y}), world.Point({r.x, r.Max().y}), world.Point(r.Max()),
          world.Point({r.Max().x, r.y})};
}

Vector2 RectTransform::AnchorPoint() const {
  Rect parent = ParentRect();
  Vector2 between = *anchorMin + (*anchorMax - *anchorMin) * *pivot;
  return parent.Min() + parent.Size() * between;
}

Vector3 RectTransform::LocalPosition() const { return {AnchorPoint() + *anchoredPosition, depth_}; }

void RectTransform::SetLocalPosition(Vector3 position) {
  if (depth_ != position.z) {
    depth_ = position.z;
    MarkMoved();
  }
  anchoredPosition = position.XY() - AnchorPoint();
}

void RectTransform::OnChanged(const void*) { MarkMoved(); }

void RectTransform::CopyPlacement(const Transform& from) {
  Transform::CopyPlacement(from);
  depth_ = static_cast<const RectTransform&>(from).depth_;
}
