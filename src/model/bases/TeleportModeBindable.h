#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Tells a page's widgets whether the player is choosing a place to teleport to.
class TeleportModeBindable : public GuiPageContent {
 public:
  Bindable<bool> MapInTeleportMode;

  /// For a button of the page.
  void CancelTeleportMode();

 protected:
  void OnEnable() override;
};
