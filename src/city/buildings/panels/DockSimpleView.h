#pragma once

#include "city/buildings/DockedArk.h"
#include "city/buildings/panels/AdditionalBuildingInfoView.h"

/// Over the dock: whether its ark is there, and when it can leave.
class DockSimpleView : public AdditionalBuildingInfoView, public DockedArk {
 public:
  void Refresh() override;
};
