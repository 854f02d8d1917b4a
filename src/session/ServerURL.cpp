#include "session/ServerURL.h"

#include <nlohmann/json.hpp>

#include "engine/language/Format.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/platform/WebRequest.h"

Global<std::string> ServerURL::ServerRoot;

Task ServerURL::LoadServerList() {
  auto response = Web::Send({.address = Settings::Text("authentication_ServerList")});
  co_await Web::Done(response);
  if (response->status != 200) {
    Log::Warning(Format("There is no list of authentication services: {0} {1}", response->status,
                        response->error));
    co_return;
  }
  auto list = nlohmann::json::parse(response->body, nullptr, /*allow_exceptions=*/false);
  if (!list.is_object()) co_return;
  for (const nlohmann::json& service : list) {
    bool isDefault = service.is_object() && service.contains("default");
    if (isDefault && service.contains("url") && service["url"].is_string()) {
      ServerRoot = service["url"].get<std::string>();
      co_return;
    }
  }
}
