#pragma once

#include "ui/gestures/DragHandlerBase.h"

/// A drawer that the player pulls up by its handle, and that then stays open or closed. Positions
/// are those of its lower edge above that of its parent.
class MenuDragHandler : public DragHandlerBase {
 public:
  float dragStartPosition = 0, dragEndPosition = 0;  ///< closed and open
  float midpointThreshold = 0;                       ///< let go above it, the drawer opens
  Handle<SceneObject> menuPageCollider;              ///< the "Gesture Blocker" to pull at

  Bindable<float> ProportionOpen;
  SceneEvent<> onOpened, onClosed;

  void SetDrawerOpen(bool open);

 protected:
  void OnDrag(DragGesture& drag) override;
  void OnEndDrag(const ReleaseGesture& release) override;

 private:
  void Pull(const DragGesture& drag);
  void MoveTo(float height);
  float HeightOf(Vector2 touch) const;

  float grip_ = 0;  // from the finger down to the edge
  double settledUntil_ = 0;
  bool isOpen_ = false;
};
