#pragma once

#include "core/MonoSingleton.h"
#include "ui/gestures/DragRecogniser.h"
#include "ui/gestures/Gestures.h"
#include "ui/gestures/PinchRecogniser.h"
#include "ui/gestures/SwipeRecogniser.h"
#include "ui/gestures/TapRecogniser.h"
#include "ui/gestures/TouchTargets.h"

/// Finds the gestures in what the fingers do and raises the events of `Gestures`.
class GestureMonitor : public MonoSingleton<GestureMonitor> {
 public:
  float holdSeconds = 0.25f;            ///< a longer touch is no tap
  Vector2 swipeMillimetres = {40, 40};  ///< the shortest swipe across and upwards

  /// Without it there are only swipes, and a drag is over.
  bool recognising = true;

  /// For what lies over the world and is seen through a camera of its own: until this is called
  /// with none, or that camera is gone, the 3D events take the place of the others.
  void Use3DRays(Handle<Camera> camera);

  /// The finger that a button sees lifted has neither dragged nor pinched nor been held. For
  /// buttons on what can be dragged: without it they clear `eligibleForClick`.
  static bool TapValid();

  /// For listeners of drags that must not miss what a fast finger passes: calls `visit` every
  /// `stepSize`, a part of the screen, with the blocker there. The way begins at the finger and
  /// goes as far ahead as it came in this frame.
  static void Walk(const DragGesture& drag, float stepSize,
                   const Callback<void(const DragGesture&)>& visit);

 protected:
  void OnLateUpdate() override;

 private:
  TouchTargets targets_;
  SwipeRecogniser swipes_;
  TapRecogniser taps_;
  PinchRecogniser pinches_;
  DragRecogniser drags_;
};
