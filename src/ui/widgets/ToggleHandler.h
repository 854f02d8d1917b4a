#pragma once

#include <vector>

#include "engine/animation/Animator.h"
#include "engine/widgets/Toggle.h"

/// Toggles that a screen sets together.
class ToggleHandler : public Component {
 public:
  struct UiToggle {
    Handle<Toggle> toggleObject;
    bool toggleStateOnEnable = false;
    Handle<Animator> animator;
    std::string toggleOnAnimName, toggleOffAnimName;  // states of the animator
  };
  std::vector<UiToggle> toggleList;
  bool resetToggleStateOnEnable = true;

  /// Takes the toggles below it instead of its list, inactive ones too.
  void RefreshFromChildren();
  void SetAll(bool on);
  void ToggleAll();

 protected:
  // Those who override these call them.
  void OnEnable() override;
  virtual void OnToggle(const UiToggle& toggle, bool on);

  /// How they stand whenever the handler is enabled, unless `resetToggleStateOnEnable` is off.
  virtual void ResetToggles();

 private:
  void Hear(const UiToggle& toggle);
};
