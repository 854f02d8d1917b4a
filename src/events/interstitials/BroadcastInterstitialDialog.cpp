/*
 * Fills a dialog from a broadcast and leads the player on to the page that it names. OnShow keeps
 * the broadcast in shown_ and derives flags for the parts that have content, and OpenPage later
 * reads the destination from it.
 */
#include "events/interstitials/BroadcastInterstitialDialog.h"

#include "definitions/InterstitialDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "model/gifts/GiftState.h"
#include "model/interstitials/BroadcastBenefits.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(BroadcastInterstitialDialog, Labels, Images, Benefits, HasDescription, HasSubDescription,
        HasURL, HasImages, HasPage, DisableDontShowAgain, OpenPage)

void BroadcastInterstitialDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<BroadcastInterstitialsDialogParameters>();
  if (!opened) return;
  shown_ = opened->broadcastData;
  // Cleared first, or labels and images that this broadcast lacks would remain from the one
  // before. The flags below read the filled values and so have to come after.
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  BindingUtils::PopulateStrings(Labels, shown_->Labels);
  BindingUtils::PopulateImages(Images, shown_->Images);
  HasDescription = !Labels[LabelTypes::Description]->empty();
  HasSubDescription = !Labels[LabelTypes::SubDescription]->empty();
  HasURL = !Labels[LabelTypes::RequestText]->empty();
  HasImages = *Images[ImageTypes::Main] && *Images[ImageTypes::Background];
  Benefits = BenefitsOf(*shown_);
  HasPage = shown_->dialogToOpen != GuiPageIdentifier::None ||
            shown_->menuToOpen != GuiPageIdentifier::None;
  DisableDontShowAgain = shown_->disableDontShowAgain;
}

void BroadcastInterstitialDialog::OpenPage() {
  // HasPage is set together with shown_, so this also keeps OpenPage from using shown_ before a
  // broadcast was given.
  if (!HasPage) return;
  const GuiPageIdentifier menu = shown_->menuToOpen;
  // If both are named, the dialog goes before the menu.
  if (shown_->dialogToOpen != GuiPageIdentifier::None) {
    DialogSystem::EnqueuePageAfterCurrent({shown_->dialogToOpen});
  } else if (menu == GuiPageIdentifier::s_menu_player_inventory) {
    // For the inventory, any openParameter other than 0 opens the gifts tab, and 0 the items.
    MenuSystem::MoveToPage({menu, GiftInboxPageParameters{shown_->openParameter != 0}});
  } else {
    MenuSystem::MoveToPage({menu});
  }
}
