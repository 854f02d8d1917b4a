#pragma once

#include "engine/math/Vector2.h"
#include "engine/objects/SceneObject.h"

/// What the handlers of pointer events learn, and what is remembered of a finger between them.
struct PointerEventData {
  int finger = 0;
  Vector2 position;       ///< pixels from the screen's lower left
  Vector2 delta;          ///< movement since the last frame
  Vector2 pressPosition;  ///< where the finger went down
  Vector2 scroll;         ///< turns of the mouse wheel, right and up

  Handle<SceneObject> hit;                   ///< the interface element under the finger
  Handle<SceneObject> pressHit;              ///< the one under it when it went down
  std::vector<Handle<SceneObject>> entered;  ///< all that the finger is over, the innermost first
  Handle<SceneObject> rawPressed;  ///< the one that was pressed, whether it handles that or not
  Handle<SceneObject> dragged;     ///< gets the drag's events

  bool eligibleForClick = false;  ///< a handler clears it where the press shall not end in a click
  bool dragging = false;
  bool useDragThreshold = true;
  int clickCount = 0;    ///< 2 for a double click, and so on
  double clickTime = 0;  ///< of the last press, by Clock::TouchTime

  /// What handled the press and will be clicked.
  Handle<SceneObject> Pressed() const { return pressed_; }
  Handle<SceneObject> LastPressed() const { return lastPressed_; }
  void SetPressed(Handle<SceneObject> object) {
    lastPressed_ = pressed_;
    pressed_ = object;
  }

 private:
  Handle<SceneObject> pressed_, lastPressed_;
};
