#pragma once

#include "engine/objects/Property.h"
#include "engine/objects/RectTransform.h"
#include "engine/world/Drawable.h"

/// Draws the widgets below it in the order of the hierarchy, later ones over earlier ones.
/// Disabled, it hides them and takes no touches, while their objects stay active and laid out.
///
/// A canvas on the screen spans it. One in the world stands where its object stands, and is drawn
/// while its rectangle can be seen: whatever it shows belongs into that. One below another canvas
/// is a part of that one, unless it has an order of its own.
class Canvas : public Drawable {
 public:
  bool inWorld = false;
  /// On the screen: the camera that shows it; without one it lies over all that cameras see. In the
  /// world: the camera through which the player touches it.
  Property<Handle<Camera>> camera{this};
  /// At least so many units fit on the screen. Zero makes a unit a pixel.
  Property<Vector2> referenceResolution{this};
  /// Puts upright images on whole pixels, as texts always are.
  bool pixelPerfect = false;
  /// Below another canvas: it is sorted by its own layer and order.
  bool ownOrder = false;

  /// The outermost canvas around a widget, which decides on the camera; null outside of all.
  static Canvas* RootOf(const Component& widget);

  /// Where the player sees a point of the world at which that widget stands, in pixels.
  static Vector2 ScreenPoint(const Component& widget, Vector3 worldPoint);

  /// The topmost widget that catches touches at that point of the screen.
  Handle<Graphic> GraphicAt(Vector2 screenPoint) const;
  /// How large a unit is on the screen, about.
  float PixelsPerUnit() const { return pixelsPerUnit_; }

  bool OnScreen() const override;
  bool SeenBy(const Camera& camera) const override;
  bool MayShow(const ScenePainter& painter) const override;
  void Draw(ScenePainter& painter) override;

 protected:
  // Those who override these call them.
  void OnCreate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;
  void OnChanged(const void* property) override;

 private:
  bool DrawsItself() const;
  void SpanScreen();
  void MeasureUnit(const ScenePainter& painter);

  float pixelsPerUnit_ = 1;
};
