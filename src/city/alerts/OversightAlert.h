#pragma once

#include "city/alerts/BuildingAlert.h"

/// A building could be overseen, and yield more for a while.
class OversightAlert : public BuildingAlert {
 protected:
  bool IsReady() override;
  void OnActivated() override;
  void OnEnable() override;
};
