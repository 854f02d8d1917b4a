#pragma once

#include <string>
#include <vector>

#include "engine/values/Callback.h"
#include "session/WorldServerManager.h"

/// How a request to the authentication server ended.
enum class AuthStatus {
  Success,
  ConnectionFailure,
  MalformedResponse,
  ServerError,
  InvalidClient,
  InvalidGrant,
  InvalidRequest,
  InvalidScope,
  PendingVerification,
  DuplicateUsername,
  AccountAssociated,
  MultipleAssociated,
  AccountBanned,
  UnknownError,
};

struct TokenResponse {
  std::string AccessToken, RefreshToken;  // never in a log
  int ExpiresIn = 900;                    // seconds
};

/// The requests to the authentication server. Each is answered once, on a later frame; what comes
/// along counts only with Success.
class AuthServer {
 public:
  using TokensGiven = Callback<void(AuthStatus, const TokenResponse&)>;
  using WorldsListed = Callback<void(AuthStatus, const std::vector<WorldServer>&)>;

  /// Logs the device in as a guest. Unless it is forced, the server only says whether it would.
  static void GuestLogin(const std::string& deviceId, bool force, TokensGiven answered);
  static void GrantForEmail(const std::string& deviceId, const std::string& username,
                            const std::string& password, TokensGiven answered);
  static void GrantForFacebook(const std::string& deviceId, const std::string& token,
                               const std::string& userId, TokensGiven answered);
  /// All who ask with the same token while its answer is on the way get that one.
  static void RefreshTokens(const std::string& refreshToken, TokensGiven answered);
  static void ListWorlds(const std::string& accessToken, WorldsListed answered);

  /// Of every request; then it has failed.
  static constexpr double kTimeout = 15;
  /// The header by which the server knows the game's client.
  static std::pair<std::string, std::string> Credential();
};
