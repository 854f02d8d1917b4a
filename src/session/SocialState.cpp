/*
 * Signs the player in through the Facebook plugin and hands the user's id and token to the
 * AuthenticationManager. Both public ways go through LogIn, which holds off the connection's
 * timeout while the network's screen is open. FacebookLogin remembers the user as soon as the
 * plugin has one; FacebookUpgradeAccount first has the game server link the account, and remembers
 * him only then.
 */
#include "session/SocialState.h"

#include "core/CoroutineUtils.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Account.h"
#include "session/AuthenticationManager.h"

namespace {

/// The network's own screen has the application paused.
void SetScreenOpen(bool isOpen) {
  // Looked up anew each time, as the connection may have been replaced or lost while the screen
  // was open.
  if (Handle<ServerConnection> connection = GameServer4X::Connection()) {
    connection->SuspendTimeoutEnabled = !isOpen;
  }
}

void Remember(const std::string& userId, const std::string& token) {
  AuthenticationManager::Instance->FacebookUserId = userId;
  AuthenticationManager::Instance->FacebookToken = token;
}
void RememberUser() { Remember(FacebookPlugin::UserId(), FacebookPlugin::Token()); }

/// The answer may come when nobody waits for it any more, and another account plays.
void LogIn(const std::string& expectedUserId, Callback<void()> onSuccess,
           SocialState::Cancelled onCancel) {
  SetScreenOpen(true);
  FacebookPlugin::LogIn(expectedUserId,
                        {kNoOwner,
                         [=] {
                           SetScreenOpen(false);
                           onSuccess();
                         }},
                        {kNoOwner, [=](FacebookPlugin::ErrorCode error) {
                           SetScreenOpen(false);
                           if (onSuccess) onCancel(error);
                         }});
}

void Upgrade(const Callback<void()>& onSuccess, const SocialState::Cancelled& onCancel) {
  const Server::UpgradeToFacebookAccount request{.token = FacebookPlugin::Token(),
                                                 .userId = FacebookPlugin::UserId(),
                                                 .username = PlayerState::me->Name()};
  GameServer4X::Send(request, {kNoOwner, [=](int messageId, int status) {
                                 // After a lost line the login has told.
                                 const bool isLinked =
                                     IsLost(status) &&
                                     AuthenticationManager::Instance->FacebookAccountValid();
                                 if (IsHandled(status) || isLinked) {
                                   RememberUser();
                                   return onSuccess();
                                 }
                                 // Neither callback runs here: the answer is lost, but IsCutOff
                                 // doesn't count it as a failure.
                                 if (IsLost(status) && !IsCutOff(messageId, status)) return;
                                 // Unlike a failed FacebookLogin, a failed link also empties the
                                 // id and token that the manager had.
                                 Remember("", "");
                                 onCancel(FacebookPlugin::ErrorCode::AccountCreation);
                               }});
}

}  // namespace

void SocialState::FacebookLogin(const std::string& expectedUserId, Callback<void()> onSuccess,
                                Cancelled onCancel) {
  const std::string user = FacebookPlugin::UserId();
  // With "17" signed in and "42" expected, "17" has to leave first. Without an expected user,
  // whoever is signed in may stay.
  if (!user.empty() && !expectedUserId.empty() && user != expectedUserId) FacebookLogout();
  LogIn(expectedUserId,
        {onSuccess.OwnersLife(),
         [=] {
           // A success without a user id is of no use to the manager, so the login starts over
           // with the same arguments until there is an id or the player cancels.
           if (FacebookPlugin::UserId().empty()) {
             FacebookLogout();
             return FacebookLogin(expectedUserId, onSuccess, onCancel);
           }
           RememberUser();
           onSuccess();
         }},
        onCancel);
}

void SocialState::FacebookUpgradeAccount(Callback<void()> onSuccess, Cancelled onCancel) {
  FacebookLogout();
  // The login waits until the plugin reports that nobody is signed in; otherwise the former user
  // could be taken in place of the one the player chooses.
  CoroutineUtils::OnPredicateActive(
      {kNoOwner,
       [=] {
         LogIn("", {kNoOwner, [=] { Upgrade(onSuccess, onCancel); }}, onCancel);
       }},
      {kNoOwner, [] { return !FacebookPlugin::IsLoggedIn(); }});
}

void SocialState::FacebookLogout() { FacebookPlugin::LogOut(); }
