#pragma once

#include "ui/gestures/DragHandlerBase.h"
#include "ui/gestures/InputDropHandler.h"

/// Lifts a copy off the widget, which follows the finger to an InputDropHandler.
class InputDragHandler : public DragHandlerBase {
 public:
  /// Where the copy hangs, and what follows the finger with it; else it hangs on the canvas.
  Handle<SceneObject> dragArea;
  /// While the copy is dragged, nothing else below this can be.
  Handle<SceneObject> dragAreaRoot;
  /// Where it is set, the widget can only be dragged while this is active.
  Handle<SceneObject> canDragIfEnabledObject;

  bool dragOnSurfaces = true;  ///< at first the copy moves in the plane of what it hangs on
  // What becomes of the copy over something with a BoxCollider2D:
  bool rotateToSurfaces = false;
  bool scaleToSurfaces = false;
  bool disableOnSurfaces = false;  ///< hidden, where the InputDropHandler wants that

  Event<SceneObject&> Cloned;

  /// A copy in flight is gone, without a drop.
  void DisableDragHandlers() override;

 protected:
  void OnDrag(DragGesture& drag) override;
  void OnEndDrag(const ReleaseGesture& release) override;
  /// The copy may come along now.
  virtual bool IsReady(Vector2 position) const { return ReadyAt(position); }
  /// Makes the copy.
  virtual SceneObject& InstantiateDraggingObject(Vector2 position);

 private:
  void Step(const DragGesture& drag);
  void MoveTo(Vector2 position, Vector2 movement);
  void FitTo(bool surface);
  void Cover(Handle<InputDropHandler> target, Vector2 movement);
  /// It is dropped on the target, if there is one, and is gone.
  void EndCopy(Handle<InputDropHandler> target);
  void LetOthersDrag(bool let);
  RectTransform& Ground() const;

  Handle<SceneObject> copy_;
  Handle<RectTransform> plane_;
  Handle<InputDropHandler> covered_;
  Vector3 normalScale_;
  Vector2 start_;
};
