#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/widgets/Selectable.h"

/// Does something when it is pressed and let go. Code may raise its event like a click.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  SceneEvent<> onClick;

  void OnPointerClick(PointerEventData& data) override;
  void OnSubmit() override;
};
