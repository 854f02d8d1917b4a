#pragma once

#include <optional>

#include "engine/objects/Bindable.h"
#include "engine/objects/SceneEvent.h"
#include "ui/gestures/Gestures.h"

/// A widget that a finger moves after it has held it for a while.
class DragHandlerBase : public Component {
 public:
  float timeToBeginDrag = 0;  ///< seconds
  bool canDrag = true;        ///< counts when it is enabled
  Bindable<bool> IsBeingDragged;
  SceneEvent<> onDragBegin;  ///< a finger went down on it
  SceneEvent<> onDrag;
  SceneEvent<> onDragEnd;  ///< any finger was lifted, wherever it was

  /// As long as the component is enabled, it hears of drags unless somebody switches that off.
  void EnableDragHandlers();
  virtual void DisableDragHandlers();

 protected:
  void OnEnable() override;
  void OnDisable() override;

  virtual void OnDrag(DragGesture& drag) { drag.carries |= IsBeingDragged; }
  virtual void OnEndDrag(const ReleaseGesture& release);

  /// The finger went down at that point: if that is on the widget, it begins to hold it.
  void BeginHold(Vector2 position);
  /// The widget was held long enough and was not dragged since, and the finger is on it.
  bool ReadyAt(Vector2 position) const;
  void ForgetHold() { readyAt_.reset(); }
  bool IsHeld() const { return readyAt_.has_value(); }

  bool hears_ = false;

 private:
  bool Contains(Vector2 position) const;
  bool IsSeenAt(Vector2 position) const;

  std::optional<double> readyAt_;  // while it is held; by Clock::TouchTime
};
