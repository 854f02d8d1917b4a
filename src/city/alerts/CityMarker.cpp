/*
 * Ties a marker to one building, keeps its entity current and can silence it for a time. Entity
 * updates replace Building, and that change calls the subclass's Refresh. The cooldown is kept as
 * an end time, with a task that waits for it while the marker is enabled, so it can be taken up
 * again after the marker was hidden.
 */
#include "city/alerts/CityMarker.h"

#include "city/ground/CityMapView.h"
#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "model/entities/Entity.h"
#include "model/entities/EntityState.h"
#include "net/ServerTime.h"

MEMBERS(CityMarker, Building)

void CityMarker::OnPointerClick(PointerEventData&) {
  if (const Handle<CityTile> slot = Slot()) slot->Select();
}

Handle<CityTile> CityMarker::Slot() const {
  return Building.Value() ? CityMapView::TileAt(Building.Value()->Location) : nullptr;
}

void CityMarker::ActivateCooldown() {
  const int seconds =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::EntityBuildingAlertCooldownSeconds);
  // A setting below 1 turns cooldowns off.
  if (seconds < 1 || CooldownActive()) return;
  cooldownEnd_ = ServerTime::CurrentTime() + TimeSpan::FromSeconds(seconds);
  // The end time is set by now, so the subclass finds CooldownActive true and can hide what it
  // shows.
  Refresh();
  if (ActiveAndEnabled()) cooldown_ = StartTask(WaitForCooldown());  // or as soon as it is
}

void CityMarker::EndCooldown() {
  cooldown_.Stop();
  // The default time lies in the past, so CooldownActive turns false. Neither Refresh nor
  // OnCooldownEnded is called from here.
  cooldownEnd_ = {};
}

bool CityMarker::CooldownActive() const { return ServerTime::CurrentTime() < cooldownEnd_; }

Task CityMarker::WaitForCooldown() {
  // Waits for what is left, not the full length: 20 seconds if a cooldown of 60 began 40 seconds
  // ago.
  co_await Seconds((cooldownEnd_ - ServerTime::CurrentTime()).TotalSeconds());
  // Cleared before the hook, whose Refresh must not find the cooldown still active.
  cooldownEnd_ = {};
  OnCooldownEnded();
}

void CityMarker::RefreshEvery(double seconds) {
  StartTask(Every(seconds, [this] { Refresh(); }));
}

void CityMarker::OnEnable() {
  BaseHookRuns<CityMarker, "OnEnable">();
  Listen(EntityState::EntitiesUpdated, [this](const EntityState::List& updated) {
    for (const Ref<Entity>& entity : updated) {
      if (Building.Value() && Building.Value()->ID == entity->ID) Building = entity;
    }
  });
  Listen(Building, &CityMarker::Refresh);
  if (CooldownActive()) cooldown_ = StartTask(WaitForCooldown());  // it went on out of sight
}
