/*
 * Fills the dialog from the parameters that it is shown with, and keeps the place of the news in
 * location_ until GoToLocation moves the map's view there.
 */
#include "events/interstitials/SmallInterstitialDialog.h"

#include <algorithm>

#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "model/map/MapFacts.h"

MEMBERS(SmallInterstitialDialog, interstitialsToEnableActivateButton,
        interstitialsToEnableShowMeButton, Message, Labels, Images, EnableActivateButton,
        EnableShowMeButton, EnableContinueButton, GoToLocation)

void SmallInterstitialDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* news = parameters.As<SmallInterstitialsDialogParameters>();
  if (!news) return;
  Message = news->message.ToString();
  // Cleared first, so that cells which this news does not fill show nothing of the news before.
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  BindingUtils::PopulateStrings(Labels, news->labels);
  BindingUtils::PopulateImages(Images, news->images);
  location_ = news->location;
  const auto isIn = [news](const auto& types) { return std::ranges::count(types, news->type) > 0; };
  EnableActivateButton = isIn(interstitialsToEnableActivateButton);
  EnableShowMeButton = isIn(interstitialsToEnableShowMeButton);
  // Continue takes the place of Show Me, so one of the two is there; Activate is decided apart
  // from them.
  EnableContinueButton = !EnableShowMeButton;
}

void SmallInterstitialDialog::GoToLocation() {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = location_});
}
