#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/MenuSystem.h"

namespace {

/// Lies over the pages of alliances. When the player joins one or leaves his own, it leads him to
/// the page that he needs now.
class AllianceOverlay : public GuiPageContent {
 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;

 private:
  void LeadOn();
};

}  // namespace

MEMBERS(AllianceOverlay)

void AllianceOverlay::OnEnable() {
  ListenWhileOpen(AllianceState::OnPlayerJoinedAlliance, &AllianceOverlay::LeadOn);
  ListenWhileOpen(AllianceState::OnPlayerLeftAlliance, &AllianceOverlay::LeadOn);
}

/// Whoever was expelled meanwhile may have gone back to one of its pages.
void AllianceOverlay::OnShow(const GuiPageParameters&) {
  const bool isSeeking = MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_alliance_info;
  if (!AllianceState::me && !isSeeking) LeadOn();
}

void AllianceOverlay::LeadOn() { OpenAlliance::OpenAllianceMenu(); }
