#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "world/WebSocketServer.h"

/// The authentication service: keeps the accounts, gives out tokens and lists the worlds. It turns
/// away who asks in the wrong form.
///
/// A device has the account of a guest at first. That can be linked to an e-mail address, whose
/// owner then confirms it, and to a user of the social network.
///
/// Any thread may use it.
class Authentication {
 public:
  struct Account {
    std::string device;  // a guest's; empty once the account has another key
    std::string email, password;
    bool isVerified = true;  // the address
    std::string facebookId;
    bool isBanned = false;
  };

  /// Tokens of an earlier run count if that had the same secret.
  explicit Authentication(std::string secret = {});

  /// Nothing for a page that is not of this service.
  std::optional<HttpAnswer> Answer(const HttpRequest& request);

  /// Its number, from 1.
  int Add(Account account);
  /// Nothing where nobody has that number.
  std::optional<Account> Find(int number) const;
  void Change(int number, const Account& account);
  /// The account is of an earlier run, whose token the device has kept: it is its guest's.
  void Recognise(int number, const std::string& device);
  /// The one that was used last; 0 before the first.
  int Latest() const;
  bool IsTaken(const std::string& email) const;

  /// For the game and the chat, as for somebody who has just logged in.
  std::string NewAccessToken();
  /// Whose token it is; 0 for none that counts.
  int Accepts(const std::optional<std::string>& accessToken);
  /// All that were given out so far are worth nothing any more; those to get others are, unless
  /// told otherwise.
  void EndAccessTokens(bool refreshTokensToo = false);

  /// Fails requests for this page from now on, with a code such as "account_banned". "server_error"
  /// comes with the status 500, "malformed" is no answer that can be read, "silence" none at all.
  /// An empty code ends that.
  void Refuse(const std::string& page, const std::string& code);

  /// The "Authorization" by which the game's clients are known.
  const std::string clientCredential;
  /// Adds a world to the list. Without a schema it speaks that of this program.
  void AddWorld(const std::string& name, const std::string& url, const std::string& schema = {});

 private:
  using Form = std::map<std::string, std::string>;
  struct World {
    std::string name, url, schema;
  };

  HttpAnswer AnswerClient(const HttpRequest& request);
  HttpAnswer LogInGuest(const Form& form);
  HttpAnswer Grant(const Form& form);
  HttpAnswer GrantForEmail(const Form& form);
  HttpAnswer SendPassword(const HttpRequest& request);
  HttpAnswer GiveTokens(int account);
  HttpAnswer ListWorlds(const HttpRequest& request);

  std::string MakeToken(char kind, int account);
  int OwnerOf(char kind, const std::string& token) const;

  const std::string secret_;
  mutable std::recursive_mutex mutex_;  // guards the rest
  std::vector<World> worlds_;
  std::vector<Account> accounts_;
  int latest_ = 0;
  int tokens_ = 0;             // how many were given out
  std::map<char, int> ended_;  // by their kind: those up to this number
  std::map<std::string, std::string> refused_;
};
