#include "session/AuthenticationManagerView.h"

#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "texts/StringTable.h"

MEMBERS(AuthenticationManagerView, AccountType, Username, ConnectionCountdown, NextAttempt)

void AuthenticationManagerView::OnEnable() {
  const AuthenticationManager& manager = *AuthenticationManager::Instance;
  Listen(std::tie(manager.AccountType, manager.Username, manager.ConnectionRetryCountdown),
         &AuthenticationManagerView::Refresh);
}

void AuthenticationManagerView::Refresh() {
  const AuthenticationManager& manager = *AuthenticationManager::Instance;
  AccountType = EnumName(*manager.AccountType);
  Username = manager.Username;
  ConnectionCountdown = manager.ConnectionRetryCountdown;
  const int seconds = manager.ConnectionRetryCountdown;
  NextAttempt = seconds > 0 ? Format(StringTable::GetString(Strings::LOADING_NEXT_ATTEMPT), seconds)
                            : StringTable::GetString(Strings::LOADING_TRYING_AGAIN);
}
