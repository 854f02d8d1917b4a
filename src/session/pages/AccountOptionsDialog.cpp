#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Account.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"
#include "session/SocialState.h"
#include "session/WorldServerManager.h"
#include "session/pages/SignOut.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Leaves the account: for a new game, for the login page or as a guest; or only the world.
class AccountOptionsDialog : public GuiPageContent {
 public:
  Bindable<bool> Processing;  // the server has been asked to let the player go
  Bindable<bool> MayChooseWorld;

  /// Asks the player first: his city is lost.
  void NewGame();
  void Logout();
  void ForceGuestLogin();
  void ChooseWorld() { GameSequence::Instance->LeaveForWorlds(); }

 protected:
  void OnShow(const GuiPageParameters&) override;

 private:
  void RemoveAccount();
};

}  // namespace

MEMBERS(AccountOptionsDialog, Processing, MayChooseWorld, NewGame, Logout, ForceGuestLogin,
        ChooseWorld)

void AccountOptionsDialog::OnShow(const GuiPageParameters&) {
  Processing = false;
  MayChooseWorld = WorldServerManager::MayBeElsewhere();
}

static void LeaveAsGuest() {
  SocialState::FacebookLogout();
  SignOut::AsGuest();
}

/// Registered or not, the account is deleted.
static OptionallyLocalisedString WhatIsLost() {
  const std::string& email = AuthenticationManager::Instance->LinkedEmail();
  if (email.empty()) return Strings::ACCOUNT_NEW_GAME_QUESTION;
  return {"{0}\n\n{1}: {2}", {Strings::ACCOUNT_NEW_GAME_QUESTION, Strings::ACCOUNT_EMAIL, email}};
}

void AccountOptionsDialog::NewGame() {
  ConfirmationDialog::ShowConfirm({.headingText = Strings::ACCOUNT_TITLE_NEW_GAME,
                                   .infoText = WhatIsLost(),
                                   .okAction = {this, &AccountOptionsDialog::RemoveAccount},
                                   .okText = Strings::ACCOUNT_TITLE_NEW_GAME,
                                   .cancelText = Strings::BUTTON_CANCEL,
                                   .isForGood = true});
}

void AccountOptionsDialog::RemoveAccount() {
  Processing = true;
  DialogSystem::CloseAllPages();
  // The dialog may be unloaded by then.
  GameServer4X::Send(Server::RemoveAccount(), {kNoOwner, [](int id, int status) {
                                                 // Without the account no login brings him back.
                                                 if (IsLost(status) && !IsCutOff(id, status))
                                                   return;
                                                 if (!IsHandled(status)) {
                                                   return GeneralInfoDialog::ShowAtOnce(
                                                       {Strings::ACCOUNT_TITLE_NEW_GAME,
                                                        Strings::ACCOUNT_CONNECTION_FAILURE});
                                                 }
                                                 AuthenticationManager::Instance->ForgetWorld();
                                                 LeaveAsGuest();
                                               }});
}

/// Once: the end of the session would answer a second request with a failure.
void AccountOptionsDialog::Logout() {
  if (Processing) return;
  Processing = true;
  const bool wasGuest = AuthenticationManager::Instance->AccountType == Server::AccountType::Guest;
  SignOut::Announce({kNoOwner, [=] {
                       SocialState::FacebookLogout();
                       SignOut::ToLoginPage(wasGuest);
                     }});
}

void AccountOptionsDialog::ForceGuestLogin() { LeaveAsGuest(); }
