#include "model/alliance/OpenAlliance.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceMember.h"
#include "model/alliance/AllianceState.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(OpenAlliance)

void OpenAlliance::OpenAllianceMenu() {
  const GuiPageIdentifier page = AllianceState::me ? GuiPageIdentifier::s_menu_alliance_overview
                                                   : GuiPageIdentifier::s_menu_alliance_info;
  MenuSystem::MoveToPage({page}, {.replaceCurrent = true});
}
