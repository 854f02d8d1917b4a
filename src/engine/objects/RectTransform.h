#pragma once

#include <array>

#include "engine/math/Rect.h"
#include "engine/objects/Property.h"
#include "engine/objects/Transform.h"

/// The transform of widgets: a rectangle that hangs between two anchors of the parent's rectangle
/// (0 to 1 across it) and grows with it.
class RectTransform : public Transform {
 public:
  Property<Vector2> anchorMin{this, {0.5f, 0.5f}};
  Property<Vector2> anchorMax{this, {0.5f, 0.5f}};
  Property<Vector2> pivot{this, {0.5f, 0.5f}};
  /// Where the pivot lies, seen from its place between the anchors.
  Property<Vector2> anchoredPosition{this};
  /// How much larger the rectangle is than the space between the anchors.
  Property<Vector2> sizeDelta{this, {100, 100}};

  /// The rectangle in its own space, with the pivot as origin.
  Rect LocalRect() const;
  Vector2 Size() const;
  /// Keeps the anchors and changes sizeDelta.
  void SetSize(Vector2 size);
  /// Distances of the lower left and upper right corners from their anchors.
  Vector2 OffsetMin() const;
  Vector2 OffsetMax() const;
  void SetOffsets(Vector2 min, Vector2 max);
  /// Lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> WorldCorners() const;

  Vector3 LocalPosition() const override;
  void SetLocalPosition(Vector3 position) override;

 protected:
  void OnChanged(const void* property) override;
  void CopyPlacement(const Transform& from) override;

 private:
  Rect ParentRect() const;
  Vector2 AnchorPoint() const;

  float depth_ = 0;
};
