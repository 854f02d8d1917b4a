#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// Lets a page react to the spinner.
class GlobalSpinnerView : public Component {
 public:
  Bindable<bool> SpinnerIsActive;

 protected:
  void OnEnable() override;

 private:
  void Refresh(bool active) { SpinnerIsActive = active; }
};
