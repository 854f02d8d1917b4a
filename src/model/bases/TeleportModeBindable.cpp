#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "model/map/MapFacts.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Tells a page's widgets whether the player is choosing a place to teleport to.
class TeleportModeBindable : public GuiPageContent {
 public:
  Bindable<bool> MapInTeleportMode;

  /// For a button of the page.
  void CancelTeleportMode();

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(TeleportModeBindable, MapInTeleportMode, CancelTeleportMode)

void TeleportModeBindable::OnEnable() {
  Listen(MapFacts::InTeleportType,
         [this](Teleports type) { MapInTeleportMode = type != Teleports(); });
}

void TeleportModeBindable::CancelTeleportMode() { MapFacts::CancelTeleportMode(true); }
