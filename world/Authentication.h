#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>

#include "world/WebSocketServer.h"

/// The authentication service: gives out tokens and lists the worlds. It turns away who asks in the
/// wrong form, but knows only one player: whoever logs in, is that one.
///
/// Any thread may use it.
class Authentication {
 public:
  Authentication();

  /// Nothing for a page that is not of this service.
  std::optional<HttpAnswer> Answer(const HttpRequest& request);
  /// For the game and the chat, as for somebody who has just logged in.
  std::string NewAccessToken();
  bool Accepts(const std::optional<std::string>& accessToken) const;

  /// Fails requests for this page from now on, with a code such as "account_banned". An empty code
  /// ends that.
  void Refuse(const std::string& page, const std::string& code);

  /// The "Authorization" by which the game's clients are known.
  const std::string clientCredential;
  /// Adds a world to the list.
  void AddWorld(const std::string& name, const std::string& url);

 private:
  HttpAnswer AnswerClient(const HttpRequest& request);
  HttpAnswer GiveTokens();
  HttpAnswer ListWorlds(const HttpRequest& request);

  mutable std::recursive_mutex mutex_;         // guards the rest
  std::map<std::string, std::string> worlds_;  // addresses by name
  std::set<std::string> tokens_;
  std::map<std::string, std::string> refused_;
};
