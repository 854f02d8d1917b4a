#pragma once

#include "ui/gestures/InputDragHandler.h"

/// Lets the player drag a card, if its view may be: a copy that shows the same card follows his
/// finger into a squad's slot. Who wants that sets `dragArea` and `dragAreaRoot`; without them the
/// card stays where it is.
class CardDragHandler : public InputDragHandler {
 protected:
  void OnEnable() override;
  void OnDrag(DragGesture& drag) override;

 private:
  bool MayBegin() const;
  void ShowSameCard(SceneObject& copy);
};
