#pragma once

#include "city/alerts/CityMarker.h"

/// Somebody attacks, and the ballista could be made ready.
class BallistaNotification : public CityMarker {
 public:
  Bindable<bool> IsReadyToActivate;

 protected:
  void Refresh() override;
  void OnEnable() override;
};
