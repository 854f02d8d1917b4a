#include "session/AuthServer.h"

#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/native/Plugin.h"
#include "engine/language/Format.h"
#include "engine/language/JsonValue.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "protocol/ProtoHash.h"
#include "session/ServerURL.h"
#include "texts/Language.h"

ENUM_MEMBERS(AuthStatus, Success, ConnectionFailure, MalformedResponse, ServerError, InvalidClient,
             InvalidGrant, InvalidRequest, AccountBanned, UnknownError)

namespace {

using Fields = std::vector<std::pair<const char*, std::string>>;

AuthServer::Response Post(const std::string& page, const std::string& authorisation,
                          const Fields& fields) {
  std::string form;
  for (auto& [name, value] : fields) {
    form += (form.empty() ? "" : "&") + std::string(name) + "=" + Web::Escape(value);
  }
  return Web::Send({.address = ServerURL::ServerRoot + page,
                    .method = "POST",
                    .headers = {{"Authorization", authorisation},
                                {"Content-Type", "application/x-www-form-urlencoded"}},
                    .body = form});
}

std::string ClientCredential() { return Settings::Text("authentication_ClientCredential"); }

AuthStatus ErrorIn(const WebResponse& response) {
  if (response.status == 0) {
    Log::Warning("The authentication service does not answer: " + response.error);
    return AuthStatus::ConnectionFailure;
  }
  std::optional<std::string> error = JsonValue::ParseOrNull(response.body).TextOf("error");
  if (!error) return AuthStatus::UnknownError;
  if (response.status == 500) return AuthStatus::ServerError;
  if (response.status != 400) return AuthStatus::UnknownError;
  if (error == "invalid_client") return AuthStatus::InvalidClient;
  if (error == "invalid_grant") return AuthStatus::InvalidGrant;
  if (error == "invalid_request") return AuthStatus::InvalidRequest;
  if (error == "account_banned") return AuthStatus::AccountBanned;
  return AuthStatus::UnknownError;
}

}  // namespace

AuthServer::Response AuthServer::GuestLogin(const std::string& deviceId) {
  return Post("/guest/login", ClientCredential(),
              {{"device_id", deviceId},
               {"language", EnumName(Language::GetLanguage(LanguagePurpose::UI))},
               {"region", VNPlugin::Plugin::GetDeviceLocale()},
               {"platform", "Android"},
               {"force", "true"}});
}

AuthServer::Response AuthServer::RefreshTokens(const std::string& refreshToken) {
  return Post("/auth/token", ClientCredential(),
              {{"grant_type", "refresh_token"}, {"refresh_token", refreshToken}});
}

AuthServer::Response AuthServer::ListWorlds(const std::string& accessToken) {
  return Post("/serverlist", "Bearer " + accessToken,
              {{"version", "1"}, {"build_code", ApplicationUtils::BuildCode()}});
}

AuthStatus AuthServer::Read(const WebResponse& response, TokenResponse& tokens) {
  if (response.status != 200) return ErrorIn(response);
  const JsonValue json = JsonValue::ParseOrNull(response.body);
  std::optional<std::string> access = json.TextOf("access_token");
  std::optional<std::string> refresh = json.TextOf("refresh_token");
  if (!access || !refresh || !json.Has("token_type")) return AuthStatus::MalformedResponse;
  tokens = {*access, *refresh};
  // The service writes the number as a text; others may not.
  if (std::optional<std::string> seconds = json.TextOf("expires_in")) {
    tokens.ExpiresIn = Parse<int>(*seconds).value_or(tokens.ExpiresIn);
  } else if (const JsonValue* number = json.Find("expires_in")) {
    if (auto* whole = number->As<std::int64_t>()) tokens.ExpiresIn = int(*whole);
  }
  return AuthStatus::Success;
}

AuthStatus AuthServer::Read(const WebResponse& response, std::vector<WorldServer>& worlds) {
  if (response.status != 200) return ErrorIn(response);
  const JsonValue json = JsonValue::ParseOrNull(response.body);
  const JsonValue* servers = json.Find("servers");
  if (!servers || !servers->As<JsonValue::List>()) return AuthStatus::MalformedResponse;
  worlds.clear();
  for (const JsonValue& server : *servers->As<JsonValue::List>()) {
    if (!server.As<JsonValue::Record>()) return AuthStatus::MalformedResponse;
    if (!server.Has("name") || !server.Has("path") || !server.Has("protoHash")) {
      continue;
    }
    worlds.push_back({server.TextOf("name").value_or(""), server.TextOf("path").value_or(""),
                      server.TextOf("protoHash") == Server::ProtoHash});
  }
  return AuthStatus::Success;
}
