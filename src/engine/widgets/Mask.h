#pragma once

#include "engine/objects/RectTransform.h"

/// Shows of the widgets below it only what lies inside its rectangle. They take touches only there.
class Mask : public Component {
 protected:
  void OnEnable() override;
  void OnDisable() override;
};
