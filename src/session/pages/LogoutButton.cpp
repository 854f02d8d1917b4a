/*
 * Forgets the credentials where the account's kind or the button asks for it, then either
 * disconnects or leaves for the login page.
 */
#include "session/pages/LogoutButton.h"

#include "engine/objects/Members.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"

MEMBERS(LogoutButton, ResetCredentials, forAnotherAccount)

using Server::AccountType;

LogoutButton::LogoutButton() : ResetCredentials(AccountType::Full) {}

void LogoutButton::OnClick() {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  const AccountType type = *account.AccountType;
  const bool isLinked = account.EmailAccountValid() || account.FacebookAccountValid();
  // With ResetCredentials left at Full, a guest with a linked e-mail or Facebook account keeps his
  // credentials on a plain button and loses them on one for another account.
  if (type == AccountType::Full || type == ResetCredentials || (forAnotherAccount && isLinked)) {
    account.ShouldPrompt = true;
    account.ClearTokens({.resetCredentials = true});
  }
  if (!forAnotherAccount) return GameSequence::Instance->ManualDisconnect();
  account.GuestAccountLoggedOut = type == AccountType::Guest;
  GameSequence::Instance->LeaveForLoginPage();
}
