/*
 * Keeps a building's extra view current in two ways: entity updates replace its item, and a task
 * that runs while it is enabled refreshes it.
 */
#include "city/buildings/AdditionalBuildingInfoView.h"

#include <algorithm>

#include "model/entities/EntityState.h"

MEMBERS(AdditionalBuildingInfoView, ShowName, ShowBackground)
MEMBERS(AdditionalCityBuildingInfo, AdditionalCityBuildingInfoPrefab, SetAsSiblingNotChild)

void AdditionalBuildingInfoView::OnEnable() {
  BaseHookRuns<AdditionalBuildingInfoView, "OnEnable">();
  NetworkItemView::OnEnable();
  // The listener hears only later updates, so what is already known is taken over first.
  OnEntitiesUpdated(EntityState::Instance->Entities);
  Listen(EntityState::EntitiesUpdated, &AdditionalBuildingInfoView::OnEntitiesUpdated);
  refreshing_ = StartTask(RefreshEverySecond());
}

void AdditionalBuildingInfoView::OnDisable() {
  refreshing_.Stop();
  NetworkItemView::OnDisable();
}

Task AdditionalBuildingInfoView::RefreshEverySecond() {
  for (;;) {
    co_await Seconds(1);
    Refresh();
  }
}

void AdditionalBuildingInfoView::OnEntitiesUpdated(const std::vector<Ref<Entity>>& entities) {
  if (!Item()) return;
  // Matched by identity, as the update may bring another object for the same building; without a
  // match the old item stays.
  const auto same = std::ranges::find_if(
      entities, [this](const Ref<Entity>& one) { return one->IsSameEntity(*Item()); });
  if (same != entities.end()) SetItem(*same);
}
