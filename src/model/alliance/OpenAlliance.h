#pragma once

#include "ui/pages/actions/ButtonHandler.h"

/// Leads to the player's alliance, or, while he has none, to those that he can join.
class OpenAlliance : public ButtonHandler {
 public:
  static void OpenAllianceMenu();
  void OnClick() override { OpenAllianceMenu(); }
};
