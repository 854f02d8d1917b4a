#pragma once

#include <array>

#include "engine/math/Rect.h"
#include "engine/objects/Property.h"
#include "engine/objects/Transform.h"

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;
class Renderer;

/// The transform of widgets: a rectangle that hangs between two anchors of the parent's rectangle
/// (0 to 1 across it) and grows with it. Where a layout places it, whoever asks for its size or
/// place gets that of the finished layout.
class RectTransform : public Transform {
 public:
  /// The one of a component's object; throws MissingReference where that has no rectangle.
  static RectTransform& Of(const Component& component);

  Property<Vector2> anchorMin{this, {0.5f, 0.5f}};
  Property<Vector2> anchorMax{this, {0.5f, 0.5f}};
  Property<Vector2> pivot{this, {0.5f, 0.5f}};
  /// Where the pivot lies, seen from its place between the anchors.
  Property<Vector2> anchoredPosition{this};
  /// How much larger the rectangle is than the space between the anchors.
  Property<Vector2> sizeDelta{this, {100, 100}};
  /// Moves it off its place for a moment, whatever anchors and layouts say of that. Neither content
  /// nor clones know of it.
  Property<Vector2> shift{this};

  /// The rectangle in its own space, with the pivot as origin.
  Rect LocalRect() const;
  Vector2 Size() const;
  /// The rectangle in the space of another one that is not turned against it.
  Rect RectIn(const Transform& space) const;
  /// Keeps the anchors and changes sizeDelta.
  void SetSize(Vector2 size);
  /// Distances of the lower left and upper right corners from their anchors.
  Vector2 OffsetMin() const;
  Vector2 OffsetMax() const;
  void SetOffsets(Vector2 min, Vector2 max);
  /// Lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> WorldCorners() const;

  RectTransform* AsRect() const override { return const_cast<RectTransform*>(this); }
  Vector3 LocalPosition() const override;
  void SetLocalPosition(Vector3 position) override;

  /// What the object is among widgets. They enter themselves while they are enabled, so that
  /// canvases and layouts need not search for them.
  struct Roles {
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    Mask* mask = nullptr;
    Graphic* graphic = nullptr;
    Renderer* renderer = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
  } roles;

  /// What rectangles ask of the layouts around them; LayoutGroup fills it in.
  struct Layouts {
    void (*update)();
    void (*markChanged)(LayoutGroup& layout);
    void (*markResized)(const RectTransform& rect);
  };
  static constinit Layouts layouts;

 protected:
  void OnChanged(const void* property) override;
  void OnChildrenChanged() override;
  void CopyPlacement(const Transform& from) override;

 private:
  Rect ParentRect() const;
  Vector2 SizeBetweenAnchors() const;
  Vector2 AnchorPoint() const;

  float depth_ = 0;
};
