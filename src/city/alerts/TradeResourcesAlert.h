#pragma once

#include "city/alerts/BuildingAlert.h"
#include "definitions/ResourceAmount.h"

/// What others of the alliance have sent waits in the trading post.
class TradeResourcesAlert : public BuildingAlert {
 public:
  Bindable<int> TotalResources;
  Bindable<std::vector<ResourceAmount>> ResourceAmounts;

 protected:
  bool IsReady() override;
  void OnActivated() override;
  void OnEnable() override;

 private:
  void AskForTrade();
};
