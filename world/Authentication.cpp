/*
 * Answers the pages for logins, tokens, forgotten passwords and the list of worlds, with the
 * accounts kept in memory. Answer sorts out the page, the method, refusals and the client's
 * credential, then passes the request on; every successful login or grant ends in GiveTokens. A
 * token carries its account's number and a signature, so OwnerOf checks it without a list of
 * tokens. An account's number is its place in accounts_ plus one, so accounts must not be removed
 * or reordered. The mutex is recursive because the handlers run under the lock of Answer and call
 * public methods that lock again.
 */
#include "world/Authentication.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>

#include "protocol/ProtoHash.h"

namespace {

using Json = nlohmann::json;
using Form = std::map<std::string, std::string>;

/// What the form for each page must hold; that for tokens depends on what they are asked for by.
const std::map<std::string, std::vector<std::string>> kFields = {
    {"/guest/login", {"device_id", "language", "region", "platform"}},
    {"/auth/token password", {"device_id", "username", "password"}},
    {"/auth/token facebook", {"device_id", "fb_token", "fb_id"}},
    {"/auth/token refresh_token", {"refresh_token"}},
    {"/serverlist", {"version", "build_code"}},
};

// Each byte becomes two letters from a to p, one for each half: 0x3f gives "dp". The 32 letters
// contain no dot, which matters as dots divide the parts of a token.
std::string NewSecret() {
  unsigned char bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("There is no random source");
  std::string text;
  for (unsigned char byte : bytes) text += {char('a' + byte / 16), char('a' + byte % 16)};
  return text;
}

std::string Base64(const std::string& text) {
  // EVP_EncodeBlock writes four characters for every three bytes begun, and a zero behind them.
  // One byte needs 5 places and has 6 here. The call returns the length without the zero, to which
  // the string is then cut.
  std::string encoded(text.size() * 2 + 4, 0);
  encoded.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()),
                                 reinterpret_cast<const unsigned char*>(text.data()),
                                 int(text.size())));
  return encoded;
}

// HMAC-SHA256 in the letters that NewSecret uses: 32 bytes make 64 letters without a dot, so the
// last dot of a token is the one before its signature.
std::string Sign(const std::string& text, const std::string& secret) {
  unsigned char bytes[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  HMAC(EVP_sha256(), secret.data(), int(secret.size()),
       reinterpret_cast<const unsigned char*>(text.data()), text.size(), bytes, &size);
  std::string letters;
  for (unsigned int i = 0; i < size; ++i) {
    letters += {char('a' + bytes[i] / 16), char('a' + bytes[i] % 16)};
  }
  return letters;
}

/// The same wherever the secret is.
std::string CredentialBy(const std::string& secret) {
  return "Basic " + Base64("game:" + Sign("client", secret));
}

// A missing header and an empty one look the same to the callers.
std::string Header(const HttpRequest& request, const std::string& name) {
  auto found = request.headers.find(name);
  return found == request.headers.end() ? "" : found->second;
}

std::string Unescape(const std::string& text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Both digits must be there, or the % stays as it is: "a%20b+c" becomes "a b c", but a final
    // "%4" remains "%4".
    if (text[i] == '%' && i + 2 < text.size()) {
      plain += char(std::strtol(text.substr(i + 1, 2).c_str(), nullptr, 16));
      i += 2;
    } else {
      plain += text[i] == '+' ? ' ' : text[i];
    }
  }
  return plain;
}

Form ReadForm(const HttpRequest& request) {
  Form form;
  // The type must match exactly. Otherwise the form stays empty, IsComplete turns it down and the
  // client gets "invalid_request".
  if (Header(request, "Content-Type") != "application/x-www-form-urlencoded") return form;
  std::istringstream fields(request.body);
  for (std::string field; std::getline(fields, field, '&');) {
    // Without an equals sign the whole field is the name and its value is empty. The second min
    // keeps substr within the text, as a start beyond its end throws. Where a name comes twice,
    // the later value wins.
    std::size_t equals = std::min(field.find('='), field.size());
    form[field.substr(0, equals)] = Unescape(field.substr(std::min(equals + 1, field.size())));
  }
  return form;
}

bool IsComplete(std::string page, const Form& form) {
  // The key becomes, for example, "/auth/token password". An unknown grant_type finds no entry and
  // counts as incomplete, so Grant meets just the three listed kinds and can use at() for their
  // fields.
  if (page == "/auth/token" && form.contains("grant_type")) page += " " + form.at("grant_type");
  auto fields = kFields.find(page);
  return fields != kFields.end() &&
         std::all_of(fields->second.begin(), fields->second.end(), [&](const std::string& field) {
           return form.contains(field) && !form.at(field).empty();
         });
}

HttpAnswer Answered(const Json& json, int status = 200) {
  return {status, json.dump(), {{"Content-Type", "application/json"}}};
}
HttpAnswer Failure(const std::string& code) {
  if (code == "silence") return {.silent = true};
  if (code == "malformed") return {200, "<html>"};
  return Answered({{"error", code}}, code == "server_error" ? 500 : 400);
}

}  // namespace

// clientCredential is declared before secret_ and so is initialised first. Its initialiser fills
// an empty argument with a new secret, which is then moved into secret_. In the opposite order the
// credential would be made from a string already moved away.
Authentication::Authentication(std::string secret)
    : clientCredential(CredentialBy(secret.empty() ? secret = NewSecret() : secret)),
      secret_(std::move(secret)) {}

std::optional<HttpAnswer> Authentication::Answer(const HttpRequest& request) {
  const std::string& page = request.target;
  // Two pages are tested by name: /auth/token is in kFields just together with a grant type, and
  // /account/forgot takes JSON instead of a form.
  if (page != "/auth/token" && page != "/account/forgot" && !kFields.contains(page)) return {};
  if (request.method != "POST") return HttpAnswer{405};
  std::lock_guard lock(mutex_);
  // A refusal comes before the checks of credentials and form, so it meets every POST for that
  // page.
  if (refused_.contains(page)) return Failure(refused_[page]);
  // Must come before the credential check, since here the Authorization header holds an access
  // token.
  if (page == "/serverlist") return ListWorlds(request);
  if (Header(request, "Authorization") != clientCredential) return Failure("invalid_client");
  return AnswerClient(request);
}

HttpAnswer Authentication::AnswerClient(const HttpRequest& request) {
  if (request.target == "/account/forgot") return SendPassword(request);
  const Form form = ReadForm(request);
  if (!IsComplete(request.target, form)) return Failure("invalid_request");
  if (request.target == "/guest/login") return LogInGuest(form);
  return Grant(form);
}

/// An account that has another key by now is not had this way. Who insists gets a new one.
HttpAnswer Authentication::LogInGuest(const Form& form) {
  const std::string& device = form.at("device_id");
  auto found = std::find_if(accounts_.begin(), accounts_.end(),
                            [&](const Account& account) { return account.device == device; });
  // While an address waits for confirmation the account still opens by its device.
  const bool isLinked = found != accounts_.end() && found->isVerified &&
                        !(found->email.empty() && found->facebookId.empty());
  if (isLinked && !form.contains("force")) return Failure("account_associated");
  // Without this the next login would find the linked account again. If account 3 of 3 is linked
  // and the client sends "force", it loses the device and a new account 4 gets it.
  if (isLinked) found->device.clear();
  if (isLinked || found == accounts_.end()) {
    return GiveTokens(Add({.device = device}));
  }
  return GiveTokens(int(found - accounts_.begin()) + 1);
}

HttpAnswer Authentication::Grant(const Form& form) {
  const std::string& type = form.at("grant_type");
  if (type == "password") return GrantForEmail(form);
  if (type == "refresh_token") {
    const int owner = OwnerOf('r', form.at("refresh_token"));
    return owner ? GiveTokens(owner) : Failure("invalid_grant");
  }
  for (std::size_t i = 0; i < accounts_.size(); ++i) {
    // IsComplete has made sure that fb_id isn't empty, so accounts without a facebookId can't
    // match.
    if (accounts_[i].facebookId == form.at("fb_id")) return GiveTokens(int(i) + 1);
  }
  return Failure("invalid_grant");
}

HttpAnswer Authentication::GrantForEmail(const Form& form) {
  for (std::size_t i = 0; i < accounts_.size(); ++i) {
    const Account& account = accounts_[i];
    if (account.email.empty() || account.email != form.at("username")) continue;
    // A wrong password ends the search, as an address is taken to belong to one account. The
    // answer is the same as for an unknown address; that the address is unconfirmed comes out just
    // with the right password.
    if (account.password != form.at("password")) break;
    return account.isVerified ? GiveTokens(int(i) + 1) : Failure("pending_verification");
  }
  return Failure("invalid_grant");
}

HttpAnswer Authentication::SendPassword(const HttpRequest& request) {
  // With exceptions off, unreadable text gives a discarded value, which is no object and so leads
  // to "invalid_request".
  const Json json = Json::parse(request.body, nullptr, /*allow_exceptions=*/false);
  const std::string email = json.is_object() ? json.value("email", "") : "";
  if (email.empty()) return Failure("invalid_request");
  return IsTaken(email) ? HttpAnswer{} : Failure("unknown_email");
}

HttpAnswer Authentication::GiveTokens(int account) {
  // A banned account is turned away before anything changes, so latest_ keeps its value.
  const std::optional<Account> known = Find(account);
  if (known && known->isBanned) return Failure("account_banned");
  // A token signed with the same secret may name account 5 while two are known; accounts 3 to 5
  // are then added blank. The max keeps the list from shrinking.
  accounts_.resize(std::max(accounts_.size(), std::size_t(account)));  // one of an earlier run
  latest_ = account;
  return Answered({{"token_type", "Bearer"},
                   {"access_token", MakeToken('a', account)},
                   {"refresh_token", MakeToken('r', account)},
                   {"expires_in", "3600"}});
}

/// Tells by itself whose it is, so that it outlasts a run.
std::string Authentication::MakeToken(char kind, int account) {
  // The third token of a run, a refresh token for account 7, begins with "r7.3.", followed by
  // random letters and the signature over all of that. Both kinds share the counter, on which
  // EndAccessTokens relies.
  const std::string text =
      kind + std::to_string(account) + "." + std::to_string(++tokens_) + "." + NewSecret();
  return text + "." + Sign(text, secret_);
}

int Authentication::OwnerOf(char kind, const std::string& token) const {
  // With no dot in the token the whole of it is the text, and the comparison below fails because a
  // signature is missing.
  const std::size_t end = std::min(token.rfind('.'), token.size());
  const std::string text = token.substr(0, end);
  if (text.empty() || text.front() != kind || token != text + "." + Sign(text, secret_)) return 0;
  int account = 0, number = 0;
  // Skips the letter of the kind: "a7.3." gives account 7 and number 3.
  std::sscanf(text.c_str() + 1, "%d.%d", &account, &number);
  // If ended_ holds 6 for this kind, number 3 is void and number 7 counts. As the method is const,
  // it can't use [], which would insert an entry.
  return ended_.contains(kind) && number <= ended_.at(kind) ? 0 : account;
}

std::string Authentication::NewAccessToken() {
  std::lock_guard lock(mutex_);
  // Before the first login an account is made and remembered, so later calls use the same one.
  if (!latest_) latest_ = Add({.device = "new"});
  return MakeToken('a', latest_);
}

HttpAnswer Authentication::ListWorlds(const HttpRequest& request) {
  const std::string authorisation = Header(request, "Authorization"), bearer = "Bearer ";
  // The token is checked before the form, so a bad one gives "invalid_grant" even if fields are
  // missing.
  if (!authorisation.starts_with(bearer) || !Accepts(authorisation.substr(bearer.size()))) {
    return Failure("invalid_grant");
  }
  if (!IsComplete(request.target, ReadForm(request))) return Failure("invalid_request");
  Json worlds = Json::array();
  for (const World& world : worlds_) {
    worlds.push_back({{"name", world.name}, {"path", world.url}, {"protoHash", world.schema}});
  }
  return Answered({{"servers", worlds}});
}

void Authentication::AddWorld(const std::string& name, const std::string& url,
                              const std::string& schema) {
  std::lock_guard lock(mutex_);
  worlds_.push_back({name, url, schema.empty() ? std::string(Server::ProtoHash) : schema});
}

int Authentication::Accepts(const std::optional<std::string>& accessToken) {
  std::lock_guard lock(mutex_);
  const int account = accessToken ? OwnerOf('a', *accessToken) : 0;
  // Makes room for the account, so that Change and Recognise can take the number returned here.
  // For 0 nothing changes.
  accounts_.resize(std::max(accounts_.size(), std::size_t(account)));  // one of an earlier run
  return account;
}

void Authentication::EndAccessTokens(bool refreshTokensToo) {
  std::lock_guard lock(mutex_);
  // The counter stands at the latest token of either kind, so this covers all given out so far;
  // later ones have higher numbers.
  ended_['a'] = tokens_;
  if (refreshTokensToo) ended_['r'] = tokens_;
}

int Authentication::Add(Account account) {
  std::lock_guard lock(mutex_);
  accounts_.push_back(std::move(account));
  return int(accounts_.size());
}

// Gives a copy. Changes to it take effect through Change.
std::optional<Authentication::Account> Authentication::Find(int number) const {
  std::lock_guard lock(mutex_);
  if (number < 1 || number > int(accounts_.size())) return {};
  return accounts_[number - 1];
}

void Authentication::Change(int number, const Account& account) {
  std::lock_guard lock(mutex_);
  // Throws std::out_of_range for a number that nobody has, 0 included, since -1 becomes a huge
  // index.
  accounts_.at(number - 1) = account;
}

void Authentication::Recognise(int number, const std::string& device) {
  std::lock_guard lock(mutex_);
  Account& account = accounts_.at(number - 1);
  const bool hasKey =
      !account.device.empty() || !account.email.empty() || !account.facebookId.empty();
  // Accounts added blank for an earlier run get their device here; one that has any key keeps what
  // it has.
  if (!hasKey) account.device = device;
}

int Authentication::Latest() const {
  std::lock_guard lock(mutex_);
  return latest_;
}

bool Authentication::IsTaken(const std::string& email) const {
  std::lock_guard lock(mutex_);
  // An empty address would match every account without one; SendPassword rules that out before it
  // asks.
  return std::any_of(accounts_.begin(), accounts_.end(),
                     [&](const Account& account) { return account.email == email; });
}

void Authentication::Refuse(const std::string& page, const std::string& code) {
  std::lock_guard lock(mutex_);
  // The casts to void give both branches the same type, as ?: requires.
  code.empty() ? void(refused_.erase(page)) : void(refused_[page] = code);
}
