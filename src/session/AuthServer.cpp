/*
 * Sends form-encoded POST requests to the authentication server and turns each reply into an
 * AuthStatus, with tokens or a list of worlds on success. The public methods choose the address,
 * the fields and the table of refusals; Post sends the form and waits for its end, StatusOf judges
 * the reply, and a reader takes the body apart. Refreshes with the same token share one request
 * through a list of those who wait, in which an entry has to stay until its caller has been
 * answered.
 */
#include "session/AuthServer.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/native/Plugin.h"
#include "engine/language/Format.h"
#include "engine/language/JsonValue.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/platform/WebRequest.h"
#include "protocol/ProtoHash.h"
#include "session/ServerURL.h"
#include "texts/Language.h"

ENUM_MEMBERS(AuthStatus, Success, ConnectionFailure, MalformedResponse, ServerError, InvalidClient,
             InvalidGrant, InvalidRequest, InvalidScope, PendingVerification, DuplicateUsername,
             AccountAssociated, MultipleAssociated, AccountBanned, UnknownError)

namespace {

using Fields = std::vector<std::pair<const char*, std::string>>;
using Answered = Callback<void(const WebResponse&)>;

// Pairs an error name, as it comes with status 400, with its meaning here. Each table serves one
// kind of request, and a name that its table lacks ends as UnknownError.
struct Refusal {
  const char* error;
  AuthStatus status;
};
constexpr Refusal kGuestRefusals[] = {{"invalid_client", AuthStatus::InvalidClient},
                                      {"invalid_grant", AuthStatus::InvalidGrant},
                                      {"invalid_request", AuthStatus::InvalidRequest},
                                      {"duplicate_username", AuthStatus::DuplicateUsername},
                                      {"account_associated", AuthStatus::AccountAssociated},
                                      {"multiple_associated", AuthStatus::MultipleAssociated},
                                      {"account_banned", AuthStatus::AccountBanned}};
constexpr Refusal kTokenRefusals[] = {{"invalid_client", AuthStatus::InvalidClient},
                                      {"invalid_grant", AuthStatus::InvalidGrant},
                                      {"invalid_request", AuthStatus::InvalidRequest},
                                      {"invalid_scope", AuthStatus::InvalidScope},
                                      {"pending_verification", AuthStatus::PendingVerification},
                                      {"account_banned", AuthStatus::AccountBanned}};
constexpr Refusal kListRefusals[] = {{"invalid_grant", AuthStatus::InvalidGrant},
                                     {"invalid_request", AuthStatus::InvalidRequest}};

void Post(std::string address, std::pair<std::string, std::string> authorisation,
          const Fields& fields, Answered answered) {
  // Only the values are escaped, so the names have to be literals that need no escaping. Two
  // fields give "device_id=a&language=b".
  std::string form;
  for (auto& [name, value] : fields) {
    form += (form.empty() ? "" : "&") + std::string(name) + "=" + Web::Escape(value);
  }
  auto response = Web::Send(
      {.address = std::move(address),
       .method = "POST",
       .headers = {std::move(authorisation), {"Content-Type", "application/x-www-form-urlencoded"}},
       .body = std::move(form),
       .timeout = AuthServer::kTimeout});
  // Both lambdas hold copies, since Post has returned by the time they run.
  CoroutineUtils::OnPredicateActive({kNoOwner, [=] { answered(*response); }},
                                    {kNoOwner, [=] { return response->done; }});
}

// The order decides: status 0 is a lost connection, and 200 is a success whatever the body holds.
// A 500 counts as ServerError only if its body has an "error" field. With status 400,
// "account_banned" gives AccountBanned for a grant, but UnknownError for the list of worlds, whose
// table lacks it.
AuthStatus StatusOf(const WebResponse& response, std::span<const Refusal> refusals) {
  if (response.status == 0) {
    Log::Warning("The authentication server does not answer: " + response.error);
    return AuthStatus::ConnectionFailure;
  }
  if (response.status == 200) return AuthStatus::Success;
  const JsonValue answer = JsonValue::ParseOrNull(response.body);
  if (!answer.Has("error")) return AuthStatus::UnknownError;
  if (response.status == 500) return AuthStatus::ServerError;
  if (response.status != 400) return AuthStatus::UnknownError;
  auto refusal = std::ranges::find_if(
      refusals, [&](const Refusal& known) { return answer.TextOf("error") == known.error; });
  return refusal == refusals.end() ? AuthStatus::UnknownError : refusal->status;
}

// Gives nothing unless the body names a token type and both tokens have content.
std::optional<TokenResponse> ReadTokens(const std::string& body) {
  const JsonValue json = JsonValue::ParseOrNull(body);
  if (!json.Has("token_type")) return {};
  TokenResponse tokens{json.TextOf("access_token").value_or(""),
                       json.TextOf("refresh_token").value_or("")};
  if (tokens.AccessToken.empty() || tokens.RefreshToken.empty()) return {};
  // The server writes the number as a text; others may not.
  if (std::optional<std::string> seconds = json.TextOf("expires_in")) {
    // A text that is no number leaves the default lifetime of 900 seconds, as does a missing
    // field.
    tokens.ExpiresIn = Parse<int>(*seconds).value_or(tokens.ExpiresIn);
  } else if (const JsonValue* number = json.Find("expires_in")) {
    if (auto* whole = number->As<std::int64_t>()) tokens.ExpiresIn = int(*whole);
  }
  return tokens;
}

// No value means a malformed answer; an empty vector is a proper list without worlds. An entry
// that is no record spoils the whole list, while a record that lacks one of the three fields is
// merely passed over.
std::optional<std::vector<WorldServer>> ReadWorlds(const std::string& body) {
  const JsonValue json = JsonValue::ParseOrNull(body);
  const JsonValue* servers = json.Find("servers");
  if (!servers || !servers->As<JsonValue::List>()) return {};
  std::vector<WorldServer> worlds;
  for (const JsonValue& server : *servers->As<JsonValue::List>()) {
    if (!server.As<JsonValue::Record>()) return {};
    if (!server.Has("name") || !server.Has("path") || !server.Has("protoHash")) continue;
    // A world with another protocol hash stays in the list, marked as not matching.
    worlds.push_back({server.TextOf("name").value_or(""), server.TextOf("path").value_or(""),
                      server.TextOf("protoHash") == Server::ProtoHash});
  }
  return worlds;
}

// Makes the callback that Post needs from one that takes tokens. A status of 200 with an
// unreadable body becomes MalformedResponse, and without success the tokens passed on are empty.
Answered TokenReader(AuthServer::TokensGiven answered, std::span<const Refusal> refusals) {
  return {kNoOwner, [=](const WebResponse& response) {
            const AuthStatus status = StatusOf(response, refusals);
            if (status != AuthStatus::Success) return answered(status, {});
            const std::optional<TokenResponse> tokens = ReadTokens(response.body);
            answered(tokens ? status : AuthStatus::MalformedResponse,
                     tokens.value_or(TokenResponse()));
          }};
}

void RequestGrant(const Fields& fields, AuthServer::TokensGiven answered) {
  Post(ServerURL::VN4XAuthenticationServer(), AuthServer::Credential(), fields,
       TokenReader(std::move(answered), kTokenRefusals));
}

/// Who waits for the tokens that are on their way, by the token that they gave for them.
struct Refreshing {
  std::string token;
  AuthServer::TokensGiven answered;
};
Global<std::vector<Refreshing>> refreshing;

int CountRefreshing(const std::string& token) {
  return int(std::ranges::count(refreshing, token, &Refreshing::token));
}

/// Whoever asks meanwhile gets the same answer.
void TellRefreshing(const std::string& token, AuthStatus status, const TokenResponse& tokens) {
  // Searches afresh in each round, because a callback may ask again with the same token and so
  // lengthen the list. Such a late entry is answered in this loop as well.
  while (CountRefreshing(token) > 0) {
    auto first = std::ranges::find(refreshing, token, &Refreshing::token);
    // A copy, as the callback may make the vector grow and leave the iterator dangling.
    const AuthServer::TokensGiven answered = first->answered;
    Guarded([] { return "New tokens"; }, [&] { answered(status, tokens); });
    // Erased only after the call: while the entry is there, a new request with this token counts
    // as the second and sends nothing. New entries go to the end, so the first match is still the
    // one just answered.
    refreshing.erase(std::ranges::find(refreshing, token, &Refreshing::token));
  }
}

}  // namespace

std::pair<std::string, std::string> AuthServer::Credential() {
  return {"Authorization", Settings::Text("authentication_ClientCredential")};
}

void AuthServer::GuestLogin(const std::string& deviceId, bool force, TokensGiven answered) {
  Fields fields{{"device_id", deviceId},
                {"language", EnumName(Language::GetLanguage(LanguagePurpose::UI))},
                {"region", VNPlugin::Plugin::GetDeviceLocale()},
                {"platform", "Android"}};
  // Without force the field is left out, not sent as "false".
  if (force) fields.push_back({"force", "true"});
  Post(ServerURL::ServerRoot + "/guest/login", Credential(), fields,
       TokenReader(std::move(answered), kGuestRefusals));
}

void AuthServer::GrantForEmail(const std::string& deviceId, const std::string& username,
                               const std::string& password, TokensGiven answered) {
  RequestGrant({{"grant_type", "password"},
                {"device_id", deviceId},
                {"username", username},
                {"password", password}},
               std::move(answered));
}

void AuthServer::GrantForFacebook(const std::string& deviceId, const std::string& token,
                                  const std::string& userId, TokensGiven answered) {
  RequestGrant(
      {{"grant_type", "facebook"}, {"device_id", deviceId}, {"fb_token", token}, {"fb_id", userId}},
      std::move(answered));
}

void AuthServer::RefreshTokens(const std::string& refreshToken, TokensGiven answered) {
  // Added before the count: the first to ask finds 1 and sends the request, the next finds 2 and
  // only waits.
  refreshing.push_back({refreshToken, std::move(answered)});
  if (CountRefreshing(refreshToken) > 1) return;
  // Belongs to nobody, as the list has to be cleared of this token even if the first asker is
  // gone; otherwise later requests with it would wait in vain.
  RequestGrant({{"grant_type", "refresh_token"}, {"refresh_token", refreshToken}},
               {kNoOwner, [=](AuthStatus status, const TokenResponse& tokens) {
                  TellRefreshing(refreshToken, status, tokens);
                }});
}

void AuthServer::ListWorlds(const std::string& accessToken, WorldsListed answered) {
  // This request is authorised by the player's access token, not by the client's Credential.
  Post(ServerURL::ServerRoot + "/serverlist", {"Authorization", "Bearer " + accessToken},
       {{"version", "1"}, {"build_code", ApplicationUtils::BuildCode()}},
       {kNoOwner, [=](const WebResponse& response) {
          const AuthStatus status = StatusOf(response, kListRefusals);
          if (status != AuthStatus::Success) return answered(status, {});
          const auto worlds = ReadWorlds(response.body);
          answered(worlds ? status : AuthStatus::MalformedResponse,
                   worlds.value_or(std::vector<WorldServer>()));
        }});
}
