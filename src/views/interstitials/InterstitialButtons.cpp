/*
 * Lets a pop-up's button and toggle report through static events what the player did, without
 * knowing who listens.
 */
#include "views/interstitials/InterstitialButtons.h"

#include "engine/objects/Members.h"
#include "engine/widgets/Toggle.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(InterstitialInteraction, dialogToClose)
MEMBERS(InterstitialResurface, toggle)

Global<Event<>> InterstitialInteraction::_onInterstitialInteraction;
Global<Event<bool>> InterstitialResurface::_onToggleResurface;

void InterstitialInteraction::OnClick() {
  // Raised before the dialog closes: InterstitialManager would otherwise record the pop-up as
  // dismissed.
  _onInterstitialInteraction();
  if (dialogToClose != GuiPageIdentifier()) {
    DialogSystem::CullPage(dialogToClose);
  } else {
    DialogSystem::CloseCurrentPage();
  }
}

void InterstitialResurface::OnEnable() {
  if (!toggle) return;
  // Cleared before listening, so this reset is not reported.
  toggle->on = false;
  Listen(toggle->onValueChanged, [](bool never) { _onToggleResurface(!never); });
}
