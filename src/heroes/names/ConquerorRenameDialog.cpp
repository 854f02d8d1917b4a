/*
 * Lets the player enter a new name, checks it here and with the server, and then renames him, with
 * the purchase of a token first if he asks for one. Each change of the text runs ValidateName, and
 * the end of editing sends the name to the server, whose verdict arrives in OnVerdict. A refused
 * name is kept in refusedName_, so that ValidateName turns it down from then on. Both buttons end
 * in Rename, and RenameInProgress keeps them from running at once.
 */
#include "heroes/names/ConquerorRenameDialog.h"

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/ErrorTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "model/player/PremiumPrice.h"
#include "model/player/ValidationUtils.h"
#include "model/store/SpendGate.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Heroes.h"
#include "protocol/Resources.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/pages/TypePageParameters.h"

MEMBERS(ConquerorRenameDialog, inputField, originalNameColour, validNameColour, invalidNameColour,
        CurrentName, HasChosenName, HeroRenameTokenAmount, PremiumCost, MinNameLength,
        MaxNameLength, NameValidForPurchase, ShowNameValidityWarning, NameValidityWarning,
        InputTextColour, ServerValidationInProgress, RenameInProgress, SetCurrentName,
        PurchaseRenameToken)

namespace {

constexpr auto kThis = GuiPageIdentifier::s_dialog_conqueror_rename;

Strings WarningOf(TextUtils::ValidationFailureReason reason) {
  using enum TextUtils::ValidationFailureReason;
  switch (reason) {
    case EmptyInput:
    case MinLength:
      return Strings::RENAME_CONQUEROR_ERROR_MIN_LENGTH;
    case MaxLength:
      return Strings::RENAME_CONQUEROR_ERROR_MAX_LENGTH;
    // Every other reason is shown as an invalid character.
    default:
      return Strings::RENAME_CONQUEROR_ERROR_INVALID_CHARACTER;
  }
}

Strings WarningOf(ErrorTypes refusal) {
  return refusal == ErrorTypes::PLAYER_NAME_ALREADY_TAKEN
             ? Strings::RENAME_CONQUEROR_ERROR_INVALID_ALREADY_TAKEN
             : Strings::RENAME_CONQUEROR_ERROR_PROFANITY_FAIL;
}

}  // namespace

void ConquerorRenameDialog::OnEnable() {
  Listen(inputField->onValueChanged, &ConquerorRenameDialog::ValidateName);
  Listen(inputField->onEndEdit, &ConquerorRenameDialog::ValidateNameWithServer);
  Listen(GameServer4X::_onRequestRenameHero, &ConquerorRenameDialog::OnVerdict);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &ConquerorRenameDialog::ShowPrice);
}

void ConquerorRenameDialog::OnShow(const GuiPageParameters& parameters) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return;
  const auto* name = parameters.As<StringPageParameters>();
  // A player who has not chosen a name yet starts with an empty field. Otherwise a name passed in
  // the parameters goes before his present one.
  CurrentName = !me->HasChosenName ? "" : name ? name->value : me->OriginalName();
  // Must be cleared before OnReturn validates the text, or a refusal from an earlier showing would
  // still count.
  refusedName_.clear();
  inputField->text = *CurrentName;
  OnReturn(parameters);
}

/// What he has entered stays.
void ConquerorRenameDialog::OnReturn(const GuiPageParameters&) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return;
  HasChosenName = me->HasChosenName;
  MinNameLength = GameDefinitions::GlobalSettingAsInt(GlobalSettings::PlayerNameCharacterMin);
  MaxNameLength = GameDefinitions::GlobalSettingAsInt(GlobalSettings::PlayerNameCharacterLimit);
  ShowPrice();
  ValidateName(inputField->text);
  // Has to follow ValidateName, which turns the warning on for an empty name.
  if (inputField->text->empty())
    ShowNameValidityWarning = false;  // nobody has entered anything yet
  inputField->Select();
}

// Left set, the mark would make ValidateNameWithServer return at once when the dialog is shown
// again.
void ConquerorRenameDialog::OnHide(const GuiPageParameters&) { ServerValidationInProgress = false; }

void ConquerorRenameDialog::ShowPrice() {
  HeroRenameTokenAmount = PlayerState::StockOf(Resources::HeroRenameToken);
  PremiumCost = ResourceAmount::Gold(PremiumPrice::Of(Resources::HeroRenameToken, 1));
}

void ConquerorRenameDialog::ValidateName(const std::string& name) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return;
  // The present name is a case of its own: it cannot be bought, yet it has its own colour and
  // brings no warning.
  const bool isOriginal = name == me->OriginalName();
  const ValidationUtils::Failure failure = ValidationUtils::ValidatePlayerName(name, me->Name());
  // An empty refusedName_ means that nothing was refused, so it must not match an empty field.
  const bool isRefused = !refusedName_.empty() && name == refusedName_;
  const bool isValid = !failure && !isRefused;
  NameValidForPurchase = isValid && !isOriginal;
  InputTextColour = isOriginal ? originalNameColour : isValid ? validNameColour : invalidNameColour;
  ShowNameValidityWarning = !isValid && !isOriginal;
  if (!ShowNameValidityWarning) return;
  // A failure found here goes before the server's refusal, which is used only when the name passes
  // the local rules.
  NameValidityWarning =
      StringTable::GetString(failure ? WarningOf(failure->Reason) : WarningOf(refusal_));
}

void ConquerorRenameDialog::ValidateNameWithServer(const std::string& name) {
  if (ServerValidationInProgress || !ParentPage().IsOpen()) return;
  ValidateName(name);
  if (!NameValidForPurchase) return;
  ServerValidationInProgress = true;
  // Kept because the player may change the field before the verdict comes.
  checkedName_ = name;
  // Whether the name will do comes apart.
  PlayerState::Instance->ValidatePlayerName(name, {this, [this](bool isChecked) {
                                                     // Only a failed call takes the mark away here;
                                                     // otherwise it stays until OnVerdict, which needs it
                                                     // to tell what was answered.
                                                     if (!isChecked)
                                                       ServerValidationInProgress = false;
                                                   }});
}

/// Of the check, if there is one on its way, since the server answers in order.
void ConquerorRenameDialog::OnVerdict(const Server::RequestRenameHeroResult& verdict) {
  // Read before it is cleared: it decides whether a refusal belongs to the checked name or to the
  // one sent by Rename.
  const bool isOfCheck = ServerValidationInProgress;
  ServerValidationInProgress = false;
  if (verdict.errorCode != ErrorTypes()) {
    refusedName_ = isOfCheck ? checkedName_ : newName_;
    refusal_ = verdict.errorCode;
  }
  ValidateName(inputField->text);
  // If "Alpha" was checked and the field now holds "Alpha2", the verdict says nothing about the
  // latter, so it is sent in turn. While he is still typing, the end of editing will do that.
  const bool isAnother = isOfCheck && *inputField->text != checkedName_;
  if (isAnother && !inputField->IsEditing()) ValidateNameWithServer(inputField->text);
}

void ConquerorRenameDialog::SetCurrentName() {
  if (!RenameInProgress) Rename(inputField->text);
}

void ConquerorRenameDialog::PurchaseRenameToken() {
  if (RenameInProgress || !NameValidForPurchase) return;
  // The name is copied now, so that later typing does not change which one is bought for.
  SpendGate::CanAffordOrPromptForGold(
      {PremiumCost}, StringTable::GetString(Strings::RENAME_CONQUEROR),
      {this, [this, name = *inputField->text] { BuyTokenFor(name); }});
}

/// Not for one that the server has refused since the player was asked.
void ConquerorRenameDialog::BuyTokenFor(const std::string& name) {
  if (RenameInProgress || name == refusedName_) return;
  RenameInProgress = true;
  const auto tokens = [] { return PlayerState::StockOf(Resources::HeroRenameToken); };
  GameServer4X::Send(
      Server::RequestResourcePurchase{.resourceType = Resources::HeroRenameToken, .quantity = 1},
      {this, [this, name, tokens, before = tokens()](int, int told) {
         // The stock before the order is compared with the stock at the answer: going from 0 to 1
         // token counts as a result, whatever status was told.
         const int status = WithResult(told, tokens() > before);
         // Must come before Rename, which sets the mark again for its own request; cleared
         // afterwards, it would let a second rename start.
         RenameInProgress = false;
         if (IsHandled(status)) Rename(name);
         RefusalMessage::ShowIfRefused(status);
       }});
}

void ConquerorRenameDialog::Rename(const std::string& name) {
  // Checks the given name, not the field, since a refusal may have come in while the token was
  // being bought. NameValidForPurchase then speaks of this name.
  ValidateName(name);
  if (!NameValidForPurchase) return;
  newName_ = name;
  RenameInProgress = true;
  const auto end = [this] {
    RenameInProgress = false;
    // After a refusal the dialog stays open, with the warning from OnVerdict, so that he can try
    // another name.
    if (refusedName_ != newName_) DialogSystem::ClosePages({kThis});
  };
  const auto isTold = [this] {
    const Ref<Player>& me = PlayerState::me;
    // Waiting ends with a refusal, with the loss of the player, or once his own data carry the new
    // name. The first cannot hold from the start, because ValidateName has just turned down any
    // name equal to refusedName_.
    return refusedName_ == newName_ || !me || me->OriginalName() == newName_;
  };
  PlayerState::Instance->RenameLocalPlayer(name,
                                           {this, [this, end, isTold](bool isDone) {
                                              // A failed call only frees the buttons; a successful
                                              // one still waits for the news before the dialog
                                              // closes.
                                              if (!isDone) return void(RenameInProgress = false);
                                              CoroutineUtils::OnceTold({this, end}, {this, isTold});
                                            }});
}
