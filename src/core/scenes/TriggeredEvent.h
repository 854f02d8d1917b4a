#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

/// An event of a scene for code that only knows the object: the tutorial hears of a tap this way.
class TriggeredEvent : public Component {
 public:
  SceneEvent<> OnTriggered;

  void Trigger() { OnTriggered(); }
};
