#pragma once

#include "city/alerts/CityMarker.h"

/// The forge is free, and the player has plans for it.
class CraftingNotification : public CityMarker {
 public:
  Bindable<bool> CraftingAvailable;

 protected:
  void Refresh() override;
  void OnEnable() override;
};
