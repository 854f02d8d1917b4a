#include "city/buildings/panels/DockSimpleView.h"

MEMBERS(DockSimpleView, ArkDocked, CanDeployArk, IsUpgrading, IsArkRepairing,
        ArkCompleteRepairEndTime)

void DockSimpleView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  ShowArk(Item().get());
}
