#include "session/AuthServer.h"

#include <nlohmann/json.hpp>

#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/native/Plugin.h"
#include "engine/language/Format.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "protocol/ProtoHash.h"
#include "session/ServerURL.h"
#include "texts/Language.h"

ENUM_MEMBERS(AuthStatus, Success, ConnectionFailure, MalformedResponse, ServerError, InvalidClient,
             InvalidGrant, InvalidRequest, AccountBanned, UnknownError)

namespace {

using Json = nlohmann::json;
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

/// Nothing where there is no such text.
std::optional<std::string> TextIn(const Json& json, const char* name) {
  if (!json.is_object() || !json.contains(name) || !json[name].is_string()) return {};
  return json[name].get<std::string>();
}

Json JsonOf(const WebResponse& response) {
  return Json::parse(response.body, nullptr, /*allow_exceptions=*/false);
}

AuthStatus ErrorIn(const WebResponse& response) {
  if (response.status == 0) {
    Log::Warning("The authentication service does not answer: " + response.error);
    return AuthStatus::ConnectionFailure;
  }
  std::optional<std::string> error = TextIn(JsonOf(response), "error");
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
  Json json = JsonOf(response);
  std::optional<std::string> access = TextIn(json, "access_token");
  std::optional<std::string> refresh = TextIn(json, "refresh_token");
  if (!access || !refresh || !json.contains("token_type")) return AuthStatus::MalformedResponse;
  tokens = {*access, *refresh};
  // The service writes the number as a text; others may not.
  if (std::optional<std::string> seconds = TextIn(json, "expires_in")) {
    tokens.ExpiresIn = Parse<int>(*seconds).value_or(tokens.ExpiresIn);
  } else if (json.contains("expires_in") && json["expires_in"].is_number_integer()) {
    tokens.ExpiresIn = json["expires_in"];
  }
  return AuthStatus::Success;
}

AuthStatus AuthServer::Read(const WebResponse& response, std::vector<WorldServer>& worlds) {
  if (response.status != 200) return ErrorIn(response);
  Json json = JsonOf(response);
  if (!json.is_object() || !json.contains("servers") || !json["servers"].is_array()) {
    return AuthStatus::MalformedResponse;
  }
  worlds.clear();
  for (const Json& server : json["servers"]) {
    if (!server.is_object()) return AuthStatus::MalformedResponse;
    if (!server.contains("name") || !server.contains("path") || !server.contains("protoHash")) {
      continue;
    }
    worlds.push_back({TextIn(server, "name").value_or(""), TextIn(server, "path").value_or(""),
                      TextIn(server, "protoHash") == Server::ProtoHash});
  }
  return AuthStatus::Success;
}
