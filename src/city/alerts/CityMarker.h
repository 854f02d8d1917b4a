#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class CityTile;
class Entity;

/// Floats above a building of the city, which it follows through the server's updates, and which a
/// tap on it selects. It can be kept quiet for a while. By itself it shows only what its template
/// shows.
class CityMarker : public Component, public PointerClickHandler {
 public:
  Bindable<Ref<Entity>> Building;  // none above an empty plot

  void OnPointerClick(PointerEventData& data) override;

  /// A cooldown that runs is not prolonged.
  void ActivateCooldown();
  void EndCooldown();

 protected:
  /// The building's; none while the city is not there.
  Handle<CityTile> Slot() const;
  bool CooldownActive() const;
  virtual void Refresh() {}
  virtual void OnCooldownEnded() { Refresh(); }
  /// For what is a matter of time, until the marker is disabled.
  void RefreshEvery(double seconds);

  void OnEnable() override;

 private:
  Task WaitForCooldown();

  DateTime cooldownEnd_;  // by the server's clock
  TaskHandle cooldown_;
};
