#pragma once

#include "engine/input/InputModule.h"

/// Tells the navigation metrics of every click.
class MetricsInputModule : public InputModule {
 protected:
  void OnClicked(SceneObject& button) override;
};
