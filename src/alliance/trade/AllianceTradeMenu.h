#pragma once

#include "alliance/trade/TradeWish.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// What the members of the player's alliance want of each other, he himself included.
class AllianceTradeMenu : public GuiPageContent {
 public:
  Bindable<bool> InAlliance;
  Bindable<std::vector<TradeWish>> OwnWishes, Wishes;
  Bindable<bool> HasOwnWishes;
  Bindable<int> ArrivingPercent;  // of all that he sends
  Bindable<int> TradesRemaining;
  Bindable<DateTime> TradeRefreshTime;  // when that is counted anew
  Bindable<int> DonationLimit;          // that he can send at once

  /// Who makes more of it arrive.
  void OpenTradeHelp();

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void Refresh();
  void ShowWishes();
  Task RefreshAt(DateTime time);

  TaskHandle refreshing_;
};
