#include "session/pages/LogoutButton.h"

#include "engine/objects/Members.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"

MEMBERS(LogoutButton, ResetCredentials)

using Server::AccountType;

LogoutButton::LogoutButton() : ResetCredentials(AccountType::Full) {}

void LogoutButton::OnClick() {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  if (account.AccountType == AccountType::Full || account.AccountType == ResetCredentials) {
    account.ShouldPrompt = true;
    account.ClearTokens({.resetCredentials = true});
  }
  GameSequence::Instance->ManualDisconnect();
}
