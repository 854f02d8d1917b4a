/*
 * Remembers which overlays it opened itself: OnShow fills the list, and OnHide hides just those.
 */
#include <cstdint>
#include <vector>

#include "engine/objects/Members.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/OverlaySystem.h"

namespace {

/// Opens overlays with its page, and closes again those that were not open before.
class EnsureOverlays : public GuiPageContent {
 public:
  std::vector<GuiPageIdentifier> identifiers;

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  std::vector<GuiPageIdentifier> overlaysToHide_;
};

}  // namespace

MEMBERS(EnsureOverlays, identifiers)

void EnsureOverlays::OnShow(const GuiPageParameters&) {
  // Starts afresh, so nothing from an earlier showing is hidden later.
  overlaysToHide_.clear();
  for (GuiPageIdentifier identifier : identifiers) {
    // With X and Y listed and Y already wanted, only X is noted, so Y outlasts the page.
    if (OverlaySystem::IsWanted(identifier)) continue;
    overlaysToHide_.push_back(identifier);
    OverlaySystem::ShowPage({identifier});
  }
}

void EnsureOverlays::OnHide(const GuiPageParameters&) {
  for (GuiPageIdentifier identifier : overlaysToHide_) OverlaySystem::HidePage(identifier);
}
