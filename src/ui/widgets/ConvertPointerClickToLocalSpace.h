#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/objects/Component.h"
#include "engine/values/Event.h"

/// Tells at which point of its widget the player tapped, in the widget's own units.
class ConvertPointerClickToLocalSpace : public Component, public PointerClickHandler {
 public:
  Event<Vector2> _onGetLocalSpaceClick;

  void OnPointerClick(PointerEventData& data) override;
};
