#include "city/alerts/BuildingAlert.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "model/entities/Entity.h"

MEMBERS(BuildingAlert, CanActivate, IsActivating, Activate)

bool BuildingAlert::Activate() {
  if (!CanActivate) return false;
  IsActivating = true;
  CanActivate = false;
  ActivateCooldown();
  OnActivated();
  return true;
}

void BuildingAlert::EndActivation() {
  IsActivating = false;
  Refresh();
}

void BuildingAlert::Refresh() {
  if (IsActivating) return;
  const Ref<Entity> building = Building;
  CanActivate = building && IsReady() && !building->HasUpgrades() && !CooldownActive();
}

void BuildingAlert::OnDisable() {
  BaseHookRuns<BuildingAlert, "OnDisable">();
  EndCooldown();
  IsActivating = CanActivate = false;
}
