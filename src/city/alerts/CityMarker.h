#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class Entity;

/// Floats above a building of the city, which it follows through the server's updates. It can be
/// kept quiet for a while. By itself it shows only what its template shows.
class CityMarker : public Component {
 public:
  Bindable<Ref<Entity>> Building;  // none above an empty plot

  /// A cooldown that runs is not prolonged.
  void ActivateCooldown();
  void EndCooldown();

 protected:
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
