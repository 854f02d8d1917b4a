#include "ui/pages/EnsureOverlays.h"

#include "engine/objects/Members.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(EnsureOverlays, identifiers)

void EnsureOverlays::OnShow(const GuiPageParameters&) {
  overlaysToHide_.clear();
  for (GuiPageIdentifier identifier : identifiers) {
    if (OverlaySystem::IsWanted(identifier)) continue;
    overlaysToHide_.push_back(identifier);
    OverlaySystem::ShowPage({identifier});
  }
}

void EnsureOverlays::OnHide(const GuiPageParameters&) {
  for (GuiPageIdentifier identifier : overlaysToHide_) OverlaySystem::HidePage(identifier);
}
