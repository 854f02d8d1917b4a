/*
 * Sends the player to one of two alliance pages, chosen by whether AllianceState::me is set.
 */
#include "model/alliance/OpenAlliance.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceMember.h"
#include "model/alliance/AllianceState.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(OpenAlliance)

void OpenAlliance::OpenAllianceMenu() {
  const GuiPageIdentifier page = AllianceState::me ? GuiPageIdentifier::s_menu_alliance_overview
                                                   : GuiPageIdentifier::s_menu_alliance_info;
  // Its pages take each other's place; from elsewhere there is a way back.
  const bool isThere = OverlaySystem::IsOpen(GuiPageIdentifier::s_overlay_alliance);
  // With the alliance overlay open, the new page replaces the current one, so going back does not
  // step through the alliance's own pages.
  MenuSystem::MoveToPage({page}, {.replaceCurrent = isThere});
}
