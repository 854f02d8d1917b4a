#pragma once

#include "ui/gestures/InputDropHandler.h"

/// Acts when something dragged comes to rest over it, such as a tab that opens: after each
/// `coverTime`, until it leaves.
class InputCoverHandler : public InputDropHandler {
 public:
  float coverTime = 1;         ///< seconds
  float staticDelta = 0.001f;  ///< the largest movement in a frame that counts as rest
  SceneEvent<> onCovered;
  SceneEvent<> onExit;  ///< also when the component is switched on or off

 protected:
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override { Leave(); }

 private:
  void Cover(SceneObject&, Vector2 movement);
  void Leave();

  bool covered_ = false;
  float seconds_ = 0;
};
