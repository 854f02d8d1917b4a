/*
 * Passes level, upgrade state and oversight of the shown building to the panel's bindings, anew on
 * each Refresh.
 */
#include "city/buildings/panels/ResourceBuildingSimpleView.h"

MEMBERS(ResourceBuildingSimpleView, CurrentLevel, CurrentlyUpgrading, CanOversight,
        IsOversightUnLocked, IsOversightActive, IsOversightCooldown, OversightStartTime,
        OversightEndTime, OversightCooldownEndTime)

void ResourceBuildingSimpleView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  const Ref<Entity>& building = Item();
  // Without a building the level is 0.
  CurrentLevel = building ? building->Level : 0;
  CurrentlyUpgrading = building && building->HasUpgrades();
  ShowOversight(building.get());
}
