#pragma once

#include "city/alerts/CityMarker.h"

/// How many commanders the player could hire.
class CommanderNotification : public CityMarker {
 public:
  Bindable<int> NumAffordableCommanders;

 protected:
  void Refresh() override;
  void OnEnable() override;
};
