#pragma once

#include "engine/objects/RectTransform.h"
#include "ui/gestures/DragHandlerBase.h"

/// A drawer that the player pulls up by its handle, and that then stays open or closed. Positions
/// are those of its lower edge above that of its parent.
class MenuDragHandler : public DragHandlerBase {
 public:
  float dragStartPosition = 0, dragEndPosition = 0;  ///< closed and open
  /// Below that edge: the drawer opens until all of this is seen, however high it is by then.
  Handle<RectTransform> contents;
  float midpointThreshold = 0;           ///< let go above it, the drawer opens
  Handle<SceneObject> menuPageCollider;  ///< the "Gesture Blocker" to pull at

  Bindable<float> ProportionOpen;
  SceneEvent<> onOpened, onClosed;

  void SetDrawerOpen(bool open);

 protected:
  void OnDrag(DragGesture& drag) override;
  void OnEndDrag(const ReleaseGesture& release) override;

 private:
  float OpenPosition() const;
  void Pull(const DragGesture& drag);
  void MoveTo(float height);
  float HeightOf(Vector2 touch) const;

  float grip_ = 0;  // from the finger down to the edge
  double settledUntil_ = 0;
  bool isOpen_ = false;
};
