#pragma once

#include <string>
#include <vector>

#include "engine/platform/WebRequest.h"

/// How a request to the authentication service ended.
enum class AuthStatus {
  Success,
  ConnectionFailure,
  MalformedResponse,
  ServerError,
  InvalidClient,
  InvalidGrant,
  InvalidRequest,
  AccountBanned,
  UnknownError,
};

struct TokenResponse {
  std::string AccessToken, RefreshToken;  // never in a log
  int ExpiresIn = 900;                    // seconds
};

/// A world that players can join.
struct WorldServer {
  std::string Name, Path;
  bool IsServerCompatible = false;
};

/// The authentication service's requests, each with the reader of its answer:
///
///   auto response = AuthServer::RefreshTokens(token);
///   co_await Web::Done(response);
///   TokenResponse tokens;
///   AuthStatus status = AuthServer::Read(*response, tokens);
class AuthServer {
 public:
  using Response = Ref<const WebResponse>;

  /// Logs the device in as a guest, whose account it makes at the first time.
  static Response GuestLogin(const std::string& deviceId);
  static Response RefreshTokens(const std::string& refreshToken);
  static Response ListWorlds(const std::string& accessToken);

  static AuthStatus Read(const WebResponse& response, TokenResponse& tokens);
  static AuthStatus Read(const WebResponse& response, std::vector<WorldServer>& worlds);
};
