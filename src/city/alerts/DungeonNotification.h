#pragma once

#include "city/alerts/CityMarker.h"

/// Whose heroes the player could capture or sacrifice now.
class DungeonNotification : public CityMarker {
 public:
  Bindable<int> NumPlayerActions;

 protected:
  void Refresh() override;
  void OnEnable() override;
};
