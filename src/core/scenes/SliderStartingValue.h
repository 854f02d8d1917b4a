#pragma once

#include "engine/objects/Component.h"

/// Puts the slider beside it to a part of its range, and lets its listeners know, at the end of the
/// frame in which it is created or enabled.
class SliderStartingValue : public Component {
 public:
  bool onAwake = false, onEnable = false;
  float normalisedValue = 0;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  Task SetSlider();
};
