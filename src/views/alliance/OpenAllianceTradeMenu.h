#pragma once

#include "engine/values/Callback.h"
#include "ui/pages/actions/ButtonHandler.h"

/// Leads to the trade with the alliance. Without a trading post, the player hears that he needs
/// one.
class OpenAllianceTradeMenu : public ButtonHandler {
 public:
  static void AttemptOpenTradingPage();
  static void AttemptTradingAction(const Callback<void()>& action);

  void OnClick() override { AttemptOpenTradingPage(); }
};
