#include "city/buildings/panels/AdditionalBuildingInfoView.h"

MEMBERS(AdditionalBuildingInfoView)
MEMBERS(AdditionalCityBuildingInfo, AdditionalCityBuildingInfoPrefab)

void AdditionalBuildingInfoView::OnEnable() {
  BaseHookRuns<AdditionalBuildingInfoView, "OnEnable">();
  NetworkItemView::OnEnable();
  StartTask(RefreshEverySecond());
}

Task AdditionalBuildingInfoView::RefreshEverySecond() {
  for (;;) {
    co_await Seconds(1);
    Refresh();
  }
}
