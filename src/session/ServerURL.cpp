#include "session/ServerURL.h"

#include "engine/language/Format.h"
#include "engine/language/JsonValue.h"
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
  const JsonValue list = JsonValue::ParseOrNull(response->body);
  for (const auto& [name, service] : list.Fields()) {
    std::optional<std::string> url = service.TextOf("url");
    if (!url || !service.Has("default")) continue;
    ServerRoot = *url;
    co_return;
  }
}
