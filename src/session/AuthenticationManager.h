#pragma once

#include <optional>
#include <vector>

#include "core/ConnectionErrors.h"
#include "core/MonoSingleton.h"
#include "engine/language/DateTime.h"
#include "net/ServerConnection.h"
#include "session/AuthServer.h"

/// Logs the player in with the authentication service and chooses the world to join. What fails is
/// tried again after a pause that grows from one time to the next.
///
/// The tokens stay in memory: each start of the program logs the device in anew.
class AuthenticationManager : public MonoSingleton<AuthenticationManager> {
 public:
  /// In place of the attempt that there may be.
  void BeginAuthentication();
  void ShowMessageAndRestartAuth(ConnectionErrors error);

  /// For the servers; never in a log.
  const std::string& AccessToken() const { return tokens_.AccessToken; }
  static std::string DeviceIdentifier();

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override { EndAttempts(); }

 private:
  using Reauthorised = ServerConnection::Reauthorised;

  Task Authenticate();
  Task LogInAsGuest();
  Task JoinWorld();
  Task RestartLater();
  void EndAttempts();
  void RenewAccessToken(Reauthorised answer);
  Task RefreshTokens();
  void UpdateAccessToken(TokenResponse tokens);
  bool IsAccessTokenValid() const;

  TokenResponse tokens_;
  DateTime receivedAt_;                 // the tokens
  std::vector<Reauthorised> waiting_;   // for the tokens that are on their way
  double connectionRetryWaitTime_ = 4;  // seconds
};
