#pragma once

#include "core/ConnectionErrors.h"
#include "core/MonoSingleton.h"
#include "net/ServerConnection.h"
#include "session/AccountWorlds.h"
#include "session/LoginPageParameters.h"
#include "session/StoredAccount.h"

/// Signs the player in with the authentication server and finds the world to join.
///
/// A sign-in runs behind the loading page, in place of the one before it, and leads into the game;
/// to the landing page, where the player has to choose a world; to the login page, where he has to
/// do something about an error; or, after any other error, to the next attempt, which asks anew
/// where the servers are. What he has typed is tried twice before he is asked for it again.
/// Each account is led back to the world that it has joined last.
///
///   auto& manager = *AuthenticationManager::Instance;
///   manager.Username = email;
///   manager.Password = password;
///   manager.BeginEmailAccountLogin();
class AuthenticationManager : public MonoSingleton<AuthenticationManager>, public StoredAccount {
 public:
  /// With what is known of the player: his tokens, or this device.
  static void BeginAuthentication();
  /// Shows the error, and begins again when the countdown is over, unless only the player can mend
  /// it.
  static void ShowMessageAndRestartAuth(ConnectionErrors error);

  /// With a new account where the device has none.
  void BeginForceGuestLogin();
  /// With Username and Password.
  void BeginEmailAccountLogin();
  /// As the user whom Facebook names, unless the player goes another way meanwhile.
  void BeginFacebookLogin();
  /// With FacebookToken and FacebookUserId.
  void BeginFacebookAccountLogin();

  // Requests of pages. What the player must hear of a refusal comes with it; other errors begin
  // the sign-in anew, unless the game goes on meanwhile: then they are told the same way. With
  // another account than that of the present game, the game begins anew.
  using Refused = Callback<void(const OptionallyLocalisedString& title,
                                const OptionallyLocalisedString& message)>;
  void SendEmailAccountLogin(Callback<void()> onSuccess, Refused onError);
  void SendFacebookAccountLogin(Callback<void()> onSuccess, Refused onError);
  /// Into WorldServerManager.
  void SendServerListFetch(Callback<void()> onSuccess);
  /// To whom the present game is linked, by mail and at Facebook; empty where it isn't.
  const std::string& LinkedEmail() const { return keys_.email; }
  const std::string& LinkedFacebookUser() const { return keys_.facebookId; }
  /// So that the access token is good for so many seconds more.
  void CheckRefreshAccessToken(Callback<void(AuthStatus)> answered, int secondsRequired);

  /// Until the next attempt; 0 while none is due.
  Bindable<int> ConnectionRetryCountdown;
  /// In place of the countdown: the account is used on another device, and nobody is at this one.
  Bindable<bool> AwaitsPlayer;
  /// The player's world is closed for a while, and there are others that he may choose meanwhile.
  Bindable<bool> MayChooseWorld;
  /// The session is over: see GameSequence::LeaveForWorlds.
  void ChooseWorld();
  /// Ends the sign-in or the countdown. What the authentication server still answers is ignored.
  void CancelRetry();
  /// The account is gone. Whoever has its keys next begins anew, in a world of his choice.
  void ForgetWorld() { RememberWorld(""); }
  /// The sign-in has led to a world. Where that stops answering, the player is led on.
  void FollowWorld();

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnPause(bool paused) override;

 private:
  /// What was asked for a sign-in belongs to it, and is ignored once the next has begun.
  struct SignIn : Trackable {};
  void Begin(std::function<void()> firstStep);

  // `again` is the next attempt after an error.
  void Authenticate(bool again);
  void ChooseLogin();
  using AccountLogin = void (AuthenticationManager::*)(Callback<void()>, Refused);
  void BeginAccountLogin(AccountLogin login, bool again);
  void SendGuestLogin(bool force);
  void OnGuestLogin(bool force, AuthStatus status, const TokenResponse& tokens);
  void Accept(const TokenResponse& tokens, bool isOther, const std::string& key,
              const Callback<void()>& onSuccess);
  void Adopt(const TokenResponse& tokens, const std::string& key);
  void RefuseLogin(AuthStatus status, const Refused& onError);
  void SendTokenRefresh(Callback<void()> onSuccess);
  void OnRefreshRefused(AuthStatus status);
  void RefreshSession(Callback<void(AuthStatus)> answered);

  void BeginServerListFetch();
  void RequestServerList(Callback<void()> onSuccess, bool again);
  void AttemptConnectToServer();
  bool MayJoinUnasked(const WorldServer& world) const;
  void JoinLastServer();
  Task WatchWorld();
  bool HasWorldAnswered() const;
  void AskWhetherWorldMoved();
  void LeaveWorld();
  static void ShowStep(Strings job);
  void RestartAfter(ConnectionErrors error, std::function<void()> restart);
  Task CountDown(ConnectionErrors error, std::function<void()> restart);

  void AuthoriseAccount(const Server::AuthResponse& answer,
                        Callback<void(Server::AccountType)> done);
  void RenewAccessToken(ServerConnection::Reauthorised answer);
  void OnAccountRefused(Server::CloseReason reason);
  void OnGameEntered();
  bool IsPlayerHere() const;

  /// By what the account of the present game can be had, as the game server tells.
  struct Keys {
    std::string email, facebookId;
  };
  void Link(Keys keys);
  void RememberWorld(const std::string& address);

  std::unique_ptr<SignIn> signIn_;
  std::function<void()> secondTry_;  // of what the player has typed; none after it
  TaskHandle waiting_;               // for the next attempt, or for the world to answer
  int connectionRetryWaitTime_ = 4;  // seconds
  int answeredLogin_ = 0;            // the connection on which the world has taken the player
  bool isTouched_ = false;           // the device, since then; or he has come back to the window
  bool hasMetOther_ = false;         // another login has ended one, since the program's start
  int refusals_ = 0;                 // of new tokens, since a game was entered

  /// The world that has not let the player in.
  struct LostWorld {
    std::string address;    // empty where there is none
    bool isClosed = false;  // for a while, for maintenance for example
  };
  LostWorld lostWorld_;
  AccountWorlds worlds_;
  Keys keys_;  // none for a guest
};
