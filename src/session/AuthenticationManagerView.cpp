/*
 * Mirrors the state of the sign-in into bindable values for a page. Enabling subscribes one
 * refresh to the manager's values, and each refresh copies them and works out the sentence about
 * the next attempt. The one command that goes the other way is handed to the game sequence, which
 * closes a running connection before the player chooses.
 */
#include "engine/language/Format.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"
#include "texts/StringTable.h"

namespace {

/// Shows binders who is signed in, how long it is until the next attempt, and what else he can do.
class AuthenticationManagerView : public Component {
 public:
  Bindable<std::string> AccountType, Username, PendingEmail;
  Bindable<int> ConnectionCountdown;
  Bindable<std::string> NextAttempt;  // the same in words
  Bindable<bool> MayChooseWorld;

  void ChooseWorld();

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};

}  // namespace

MEMBERS(AuthenticationManagerView, AccountType, Username, PendingEmail, ConnectionCountdown,
        NextAttempt, MayChooseWorld, ChooseWorld)

void AuthenticationManagerView::OnEnable() {
  const AuthenticationManager& manager = *AuthenticationManager::Instance;
  // One handler serves all six values, since the sentence about the next attempt depends on two of
  // them.
  Listen(std::tie(manager.AccountType, manager.Username, manager.PendingEmail,
                  manager.ConnectionRetryCountdown, manager.AwaitsPlayer, manager.MayChooseWorld),
         &AuthenticationManagerView::Refresh);
}

void AuthenticationManagerView::Refresh() {
  const AuthenticationManager& manager = *AuthenticationManager::Instance;
  AccountType = EnumName(*manager.AccountType);
  Username = manager.Username;
  PendingEmail = manager.PendingEmail;
  ConnectionCountdown = manager.ConnectionRetryCountdown;
  MayChooseWorld = manager.MayChooseWorld;
  const int seconds = manager.ConnectionRetryCountdown;
  // The countdown goes first: at 4 the text is formatted with that number. At 0, AwaitsPlayer
  // decides between the request to touch and the word that it is being tried again.
  NextAttempt = seconds > 0
                    ? Format(StringTable::GetString(Strings::LOADING_NEXT_ATTEMPT), seconds)
                    : StringTable::GetString(manager.AwaitsPlayer ? Strings::LOGIN_TOUCH_TO_RETURN
                                                                  : Strings::LOADING_TRYING_AGAIN);
}

void AuthenticationManagerView::ChooseWorld() { GameSequence::Instance->LeaveForWorlds(); }
