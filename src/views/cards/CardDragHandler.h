#pragma once

#include "ui/gestures/InputDragHandler.h"

/// Lets the player drag a card, if its view may be: a copy that shows the same card follows his
/// finger into a squad's slot. Along the list, an early drag scrolls that; out of it, the card
/// comes along at once. Who wants that sets `dragArea` and `dragAreaRoot`; without them the card
/// stays where it is.
class CardDragHandler : public InputDragHandler {
 public:
  Handle<SceneObject> holdHint;  ///< shows while a finger rests on a card that can be dragged

 protected:
  void OnEnable() override;
  void OnDrag(DragGesture& drag) override;
  bool IsReady(Vector2 position) const override;
  SceneObject& InstantiateDraggingObject(Vector2 position) override;

 private:
  void ShowHint(bool show);
  bool MayBegin(Vector2 position) const;
  /// A list around the card goes along with a finger that came there from where it went down.
  bool Scrolls(Vector2 position) const;
  void ShowSameCard(SceneObject& copy);

  Vector2 grabbedAt_;
};
