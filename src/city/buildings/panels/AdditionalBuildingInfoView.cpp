/*
 * Starts a task on enabling that calls Refresh every second, which derived views override to
 * update their fields.
 */
#include "city/buildings/panels/AdditionalBuildingInfoView.h"

#include "core/CoroutineUtils.h"

MEMBERS(AdditionalBuildingInfoView)
MEMBERS(AdditionalCityBuildingInfo, AdditionalCityBuildingInfoPrefab)

void AdditionalBuildingInfoView::OnEnable() {
  BaseHookRuns<AdditionalBuildingInfoView, "OnEnable">();
  NetworkItemView::OnEnable();
  StartTask(Every(1, [this] { Refresh(); }));
}
