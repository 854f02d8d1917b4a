#pragma once

#include "city/alerts/CityMarker.h"

/// Another player holds the city, and it could be freed.
class SubjugationNotification : public CityMarker {
 public:
  Bindable<bool> NotificationVisible;

 protected:
  void Refresh() override;
  void OnEnable() override;
};
