#include "session/AuthenticationManagerView.h"

#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "texts/StringTable.h"

MEMBERS(AuthenticationManagerView, AccountType, Username, ConnectionCountdown, NextAttempt,
        MayChooseWorld, ChooseWorld)

void AuthenticationManagerView::OnEnable() {
  const AuthenticationManager& manager = *AuthenticationManager::Instance;
  Listen(std::tie(manager.AccountType, manager.Username, manager.ConnectionRetryCountdown,
                  manager.MayChooseWorld),
         &AuthenticationManagerView::Refresh);
}

void AuthenticationManagerView::Refresh() {
  const AuthenticationManager& manager = *AuthenticationManager::Instance;
  AccountType = EnumName(*manager.AccountType);
  Username = manager.Username;
  ConnectionCountdown = manager.ConnectionRetryCountdown;
  MayChooseWorld = manager.MayChooseWorld;
  const int seconds = manager.ConnectionRetryCountdown;
  NextAttempt = seconds > 0 ? Format(StringTable::GetString(Strings::LOADING_NEXT_ATTEMPT), seconds)
                            : StringTable::GetString(Strings::LOADING_TRYING_AGAIN);
}

void AuthenticationManagerView::ChooseWorld() { AuthenticationManager::Instance->ChooseWorld(); }
