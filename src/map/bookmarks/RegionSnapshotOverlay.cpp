#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

namespace {

using enum GuiPageIdentifier;

/// Stands over a part of the map as it was, and leads back from there. It goes with the map.
class RegionSnapshotOverlay : public Component {
 public:
  void CloseRegionSnapshot() {
    if (MenuSystem::CanMoveBack()) return MenuSystem::MoveToPreviousPage();
    MenuSystem::CloseAllPages();
    MenuSystem::MoveToPage({s_menu_main_map}, {.replaceCurrent = true});
  }

 protected:
  void OnEnable() override {
    Listen(MenuSystem::OnPageChanged, [](GuiPageIdentifier page) {
      if (page != s_menu_main_map) OverlaySystem::HidePage(s_overlay_region_snapshot_view);
    });
  }
};
MEMBERS(RegionSnapshotOverlay, CloseRegionSnapshot)

}  // namespace
