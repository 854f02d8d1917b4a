#pragma once

#include "ui/widgets/ToggleHandler.h"

/// Toggles of which one is on: the tabs of a page, the entries of a list.
class RadioHandler : public ToggleHandler {
 public:
  int defaultSelection = 0;  ///< on when the group first shows

  /// Turns that one on and the others off. None is on where there is no such toggle.
  void SetOn(int index);
  void SetOff(int index);

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnToggle(const UiToggle& toggle, bool on) override;
  /// To the one that was chosen last.
  void ResetToggles() override;

 private:
  /// Without reacting to what the toggles say of it.
  void Quietly(const std::function<void()>& change);

  bool isRefreshing_ = false;
  int currentIndex_ = -1;
};
