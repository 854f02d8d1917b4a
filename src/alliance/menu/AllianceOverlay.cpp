#include "alliance/menu/AllianceOverlay.h"

#include "engine/objects/Members.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"

MEMBERS(AllianceOverlay)

void AllianceOverlay::OnShow(const GuiPageParameters&) {
  AllianceState::OnPlayerJoinedAlliance += {this, &AllianceOverlay::LeadOn};
  AllianceState::OnPlayerLeftAlliance += {this, &AllianceOverlay::LeadOn};
}

void AllianceOverlay::OnHide(const GuiPageParameters&) {
  AllianceState::OnPlayerJoinedAlliance -= {this, &AllianceOverlay::LeadOn};
  AllianceState::OnPlayerLeftAlliance -= {this, &AllianceOverlay::LeadOn};
}

void AllianceOverlay::LeadOn() { OpenAlliance::OpenAllianceMenu(); }
