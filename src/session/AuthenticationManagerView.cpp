#include "session/AuthenticationManagerView.h"

#include "engine/objects/Members.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"

MEMBERS(AuthenticationManagerView, AccountType, Username, ConnectionCountdown)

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
}
