/*
 * Builds the list of overlays that a page wants and hands it to OverlaySystem, or hides them all.
 */
#include "ui/pages/ShowSpecificOverlaysOnly.h"

#include "engine/objects/Members.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(ShowSpecificOverlaysOnly, identifiers, conditionalIdentifiers, showConditionalIdentifiers,
        ToggleOverlays)

void ShowSpecificOverlaysOnly::ToggleOverlays(bool on) {
  if (!on) return OverlaySystem::HideAllPages();
  // A copy: appending to the member would make it grow with each call.
  std::vector<GuiPageIdentifier> wanted = identifiers;
  if (showConditionalIdentifiers) {
    wanted.insert(wanted.end(), conditionalIdentifiers.begin(), conditionalIdentifiers.end());
  }
  OverlaySystem::ShowOnlyPages(wanted);
}
