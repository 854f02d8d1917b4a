/*
 * Runs an alert from readiness through the tap to its end. Activate blocks further taps, starts
 * the cooldown and calls the subclass's OnActivated; EndActivation, directly or through
 * OnAnswered, lets Refresh judge anew. The end of the cooldown ends an activation too, so one
 * without an answer does not last forever.
 */
#include "city/alerts/BuildingAlert.h"

#include "city/ground/CityMapView.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "model/entities/Entity.h"
#include "net/AckStatus.h"
#include "views/context/ContextUIManager.h"

MEMBERS(BuildingAlert, CanActivate, IsActivating, onTaken, hideAfterSeconds, Activate)

bool BuildingAlert::Activate() {
  if (!CanActivate) return false;
  // Must precede ActivateCooldown, whose Refresh would otherwise ask IsReady in the middle of the
  // activation.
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

void BuildingAlert::OnAnswered(int status) {
  if (!IsActivating) return;  // the player has looked elsewhere meanwhile
  if (!IsHandled(status)) return EndActivation();
  onTaken();
  StartTask(EndSoon());
}

Task BuildingAlert::EndSoon() {
  co_await Seconds(hideAfterSeconds);
  EndActivation();
}

void BuildingAlert::Refresh() {
  if (IsActivating) return;
  const bool couldActivate = CanActivate;
  const Ref<Entity> building = Building;
  // The building is tested first because IsReady may dereference it. IsReady comes before the
  // other tests, so what it shows is kept current even during upgrades or a cooldown.
  CanActivate = building && IsReady() && !building->HasUpgrades() && !CooldownActive();
  if (CanActivate && !couldActivate) CloseMenu();
}

/// The next tap on the building is for the alert.
void BuildingAlert::CloseMenu() const {
  const Handle<CityTile> slot = Slot();
  const auto& context = ContextUIManager::Instance;
  if (slot && context) context->OnSelected(false, slot->Object());
}

void BuildingAlert::OnDisable() {
  BaseHookRuns<BuildingAlert, "OnDisable">();
  EndCooldown();
  // With IsActivating cleared, an answer that comes later is ignored by OnAnswered.
  IsActivating = CanActivate = false;
}
