#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

/// Lets a scene react when the first menu page opens and when the last one was closed.
class MenuSystemListener : public Component {
 public:
  SceneEvent<> onOpened, onClosed;

 protected:
  void OnEnable() override;
};
