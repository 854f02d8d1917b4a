/*
 * Asks the player for a price and hands it back only if it lies within limits. Opening the dialog,
 * typing and a change of the player's resources all lead to SetPrice, which checks the text
 * against Minimum and Maximum. The derived dialogs supply just those limits, for a bid or for a
 * reserve price.
 */
#include "events/auction/AuctionPriceDialogs.h"

#include <limits>

#include "definitions/GameDefinitions.h"
#include "engine/language/NumberText.h"
#include "engine/widgets/InputField.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

MEMBERS(AuctionPriceDialog, inputField, Card, Minimum, Maximum, Price, PriceIsValid, OnConfirm)
MEMBERS(AuctionSetBidDialog)
MEMBERS(AuctionSetReserveDialog)

void AuctionPriceDialog::OnEnable() {
  Listen(inputField->onValueChanged, &AuctionPriceDialog::SetPrice);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &AuctionPriceDialog::ShowLimits);
}

void AuctionPriceDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* about = parameters.As<AuctionPriceDialogParameters>();
  if (!about) return DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  Card = about->Lot->Card;
  inputField->text = "";
  ShowLimits();
}

void AuctionPriceDialog::ShowLimits() {
  const auto* about = ParentPage().Parameters().As<AuctionPriceDialogParameters>();
  if (!about) return;
  const Limits limits = LimitsFor(*about->Lot);
  Minimum = limits.least;
  Maximum = limits.most;
  // The limits may have moved under a text that stays the same, for example when silver is spent,
  // so it is checked again.
  SetPrice(inputField->text);
}

void AuctionPriceDialog::SetPrice(const std::string& text) {
  const std::optional<int> price = Parse<int>(text);
  PriceIsValid = price && *price >= Minimum && *price <= Maximum;
  // While the text is not valid, Price keeps the last valid value; it may be used only together
  // with PriceIsValid.
  if (PriceIsValid) Price = *price;
}

void AuctionPriceDialog::OnConfirm() {
  const auto* about = ParentPage().Parameters().As<AuctionPriceDialogParameters>();
  if (!about || !PriceIsValid) return;
  // Copied before closing, because about points into the parameters of the page that is being
  // closed.
  const auto answer = about->OnConfirmPressed;
  DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  answer(Price);
}

/// What he has bid before is paid already.
AuctionPriceDialog::Limits AuctionSetBidDialog::LimitsFor(const AuctionLot& lot) const {
  // With a reserve of 100, an earlier bid of 120 and 50 silver left, he can bid from 121 to 170.
  return {lot.LeastBid(), PlayerState::StockOf(Resources::Silver) + lot.Auction.playerBid};
}

AuctionPriceDialog::Limits AuctionSetReserveDialog::LimitsFor(const AuctionLot&) const {
  const int most = GameDefinitions::GlobalSettingAsInt(GlobalSettings::AuctionMaxReserve);
  // A maximum of 0 or less in the settings means no upper limit.
  return {GameDefinitions::GlobalSettingAsInt(GlobalSettings::AuctionMinReserve),
          most > 0 ? most : std::numeric_limits<int>::max()};
}
