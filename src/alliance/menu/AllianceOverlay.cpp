#include "engine/objects/Members.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Lies over the pages of alliances. When the player joins one or leaves his own, it leads him to
/// the page that he needs now.
class AllianceOverlay : public GuiPageContent {
 protected:
  void OnEnable() override;

 private:
  void LeadOn();
};

}  // namespace

MEMBERS(AllianceOverlay)

void AllianceOverlay::OnEnable() {
  ListenWhileOpen(AllianceState::OnPlayerJoinedAlliance, &AllianceOverlay::LeadOn);
  ListenWhileOpen(AllianceState::OnPlayerLeftAlliance, &AllianceOverlay::LeadOn);
}

void AllianceOverlay::LeadOn() { OpenAlliance::OpenAllianceMenu(); }
