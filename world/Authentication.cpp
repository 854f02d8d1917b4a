#include "world/Authentication.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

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
    {"/auth/revoke", {"token"}},
    {"/serverlist", {"version", "build_code"}},
};

std::string NewSecret() {
  unsigned char bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("There is no random source");
  std::string text;
  for (unsigned char byte : bytes) text += {char('a' + byte / 16), char('a' + byte % 16)};
  return text;
}

std::string Base64(const std::string& text) {
  std::string encoded(text.size() * 2 + 4, 0);
  encoded.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()),
                                 reinterpret_cast<const unsigned char*>(text.data()),
                                 int(text.size())));
  return encoded;
}

std::string Header(const HttpRequest& request, const std::string& name) {
  auto found = request.headers.find(name);
  return found == request.headers.end() ? "" : found->second;
}

/// Values stay escaped: those that count here are made of letters.
Form ReadForm(const HttpRequest& request) {
  Form form;
  if (Header(request, "Content-Type") != "application/x-www-form-urlencoded") return form;
  std::istringstream fields(request.body);
  for (std::string field; std::getline(fields, field, '&');) {
    std::size_t equals = std::min(field.find('='), field.size());
    form[field.substr(0, equals)] = field.substr(std::min(equals + 1, field.size()));
  }
  return form;
}

bool IsComplete(std::string page, const Form& form) {
  if (page == "/auth/token" && form.contains("grant_type")) page += " " + form.at("grant_type");
  auto fields = kFields.find(page);
  return fields != kFields.end() &&
         std::all_of(fields->second.begin(), fields->second.end(),
                     [&](const std::string& field) { return form.contains(field); });
}

HttpAnswer Answered(const Json& json, int status = 200) {
  return {status, json.dump(), {{"Content-Type", "application/json"}}};
}
HttpAnswer Failure(const std::string& code) { return Answered({{"error", code}}, 400); }

}  // namespace

Authentication::Authentication() : clientCredential("Basic " + Base64("game:" + NewSecret())) {}

std::optional<HttpAnswer> Authentication::Answer(const HttpRequest& request) {
  const std::string& page = request.target;
  if (page != "/auth/token" && page != "/account/forgot" && !kFields.contains(page)) return {};
  if (request.method != "POST") return HttpAnswer{405};
  std::lock_guard lock(mutex_);
  if (refused_.contains(page)) return Failure(refused_[page]);
  if (page == "/serverlist") return ListWorlds(request);
  if (Header(request, "Authorization") != clientCredential) return Failure("invalid_client");
  return AnswerClient(request);
}

HttpAnswer Authentication::AnswerClient(const HttpRequest& request) {
  if (request.target == "/account/forgot") {
    const Json json = Json::parse(request.body, nullptr, /*allow_exceptions=*/false);
    return json.is_object() && json.contains("email") ? HttpAnswer{} : Failure("invalid_request");
  }
  const Form form = ReadForm(request);
  if (!IsComplete(request.target, form)) return Failure("invalid_request");
  if (request.target == "/auth/revoke") {
    tokens_.erase(form.at("token"));
    return {};
  }
  return GiveTokens();
}

/// A token to refresh them may come from an earlier run, so any will do.
HttpAnswer Authentication::GiveTokens() {
  return Answered({{"token_type", "Bearer"},
                   {"access_token", NewAccessToken()},
                   {"refresh_token", NewSecret()},
                   {"expires_in", "3600"}});
}

std::string Authentication::NewAccessToken() {
  std::lock_guard lock(mutex_);
  return *tokens_.insert(NewSecret()).first;
}

HttpAnswer Authentication::ListWorlds(const HttpRequest& request) {
  const std::string authorisation = Header(request, "Authorization"), bearer = "Bearer ";
  if (!authorisation.starts_with(bearer) ||
      !tokens_.contains(authorisation.substr(bearer.size()))) {
    return Failure("invalid_grant");
  }
  if (!IsComplete(request.target, ReadForm(request))) return Failure("invalid_request");
  Json worlds = Json::array();
  for (const auto& [name, url] : worlds_) {
    worlds.push_back({{"name", name}, {"path", url}, {"protoHash", Server::ProtoHash}});
  }
  return Answered({{"servers", worlds}});
}

void Authentication::AddWorld(const std::string& name, const std::string& url) {
  std::lock_guard lock(mutex_);
  worlds_[name] = url;
}

bool Authentication::Accepts(const std::optional<std::string>& accessToken) const {
  std::lock_guard lock(mutex_);
  return accessToken && tokens_.contains(*accessToken);
}

void Authentication::Refuse(const std::string& page, const std::string& code) {
  std::lock_guard lock(mutex_);
  code.empty() ? void(refused_.erase(page)) : void(refused_[page] = code);
}
