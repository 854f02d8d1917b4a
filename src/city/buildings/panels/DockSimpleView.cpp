#include "city/buildings/DockedArk.h"
#include "city/buildings/panels/AdditionalBuildingInfoView.h"

namespace {

/// Over the dock: whether its ark is there, and when it can leave.
class DockSimpleView : public AdditionalBuildingInfoView, public DockedArk {
 public:
  void Refresh() override;
};

}  // namespace

MEMBERS(DockSimpleView, ArkDocked, CanDeployArk, IsUpgrading, IsArkRepairing,
        ArkCompleteRepairEndTime)

void DockSimpleView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  ShowArk(Item().get());
}
