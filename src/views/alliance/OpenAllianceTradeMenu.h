#pragma once

#include "engine/values/Callback.h"
#include "ui/pages/actions/ButtonHandler.h"

/// Leads to the trade with the alliance; who has none, to where he finds one. Without a trading
/// post, the player hears that he needs one.
class OpenAllianceTradeMenu : public ButtonHandler {
 public:
  /// What the scene sets: the page takes the place of the present one.
  bool replaceCurrent = false;

  static void AttemptOpenTradingPage(bool replaceCurrent = false);
  static void AttemptTradingAction(const Callback<void()>& action);

  void OnClick() override { AttemptOpenTradingPage(replaceCurrent); }
};
