#include "session/ServerURL.h"

#include "core/CoroutineUtils.h"
#include "diagnostics/debug/DebugMenu.h"
#include "engine/language/Format.h"
#include "engine/language/JsonValue.h"
#include "engine/objects/Members.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/platform/WebRequest.h"
#include "net/GameServer4X.h"
#include "saving/PropertyStore.h"
#include "session/AuthServer.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"

MEMBERS(ServerURL)

Global<std::string> ServerURL::ServerRoot, ServerURL::ForumServerUrl, ServerURL::CurrentEnvironment;
Global<bool> ServerURL::ServerURLListValid(true);
Global<Event<>> ServerURL::_onURLsChanged;

namespace {

struct ServerAddress {
  std::string key, name, url, forumUrl;
  bool defaultServer = false;
};
using Environments = std::vector<ServerAddress>;

/// Which environment counts where the player was in none, or in one that is gone.
enum class Choice { Remembered, Default };

std::filesystem::path CachePath() { return Folders::persistentData / "AuthServerList"; }

std::optional<Environments> ParseServerList(const std::string& text) {
  const JsonValue list = JsonValue::ParseOrNull(text);
  if (!list.As<JsonValue::Record>()) return {};
  Environments environments;
  for (const auto& [key, value] : list.Fields()) {
    std::optional<std::string> name = value.TextOf("name"), url = value.TextOf("url"),
                               forum = value.TextOf("forum");
    if (!name || !url || !forum) return {};
    environments.push_back({key, *name, *url, *forum, value.Has("default")});
  }
  return environments;
}

void Use(const ServerAddress& environment) {
  ServerURL::CurrentEnvironment = environment.key;
  ServerURL::ServerRoot = environment.url;
  ServerURL::ForumServerUrl = environment.forumUrl;
}

void AddToDebugMenu(const ServerAddress& environment) {
  DebugMenu::AddButton("Auth",
                       {kNoOwner,
                        [environment] {
                          const bool isCurrent = environment.url == ServerURL::ServerRoot;
                          return isCurrent ? "[" + environment.name + "]" : environment.name;
                        }},
                       {kNoOwner, [environment] {
                          GameServer4X::LastUsedServerURL = "";
                          Use(environment);
                          ServerURL::RebootAuthentication();
                        }});
}

void BuildServerList(const Environments& environments, Choice choice) {
  const std::string remembered = ServerURL::CurrentEnvironment;
  const bool needsDefault = choice == Choice::Default || remembered.empty();
  bool isChosen = false;
  for (const ServerAddress& environment : environments) {
    const bool fits = needsDefault ? environment.defaultServer : environment.key == remembered;
    if (fits && !std::exchange(isChosen, true)) Use(environment);
    AddToDebugMenu(environment);
  }
}

bool TakeServerList(const WebResponse& response, Choice choice) {
  if (response.status != 200) {
    Log::Warning(Format("There is no list of authentication servers: {0} {1}", response.status,
                        response.error));
    return false;
  }
  const std::optional<Environments> environments = ParseServerList(response.body);
  if (!environments) {
    Log::Warning("The list of authentication servers can't be read");
    return false;
  }
  Files::Write(CachePath(), response.body);
  BuildServerList(*environments, choice);
  return true;
}

void DownloadServerList(Choice choice, Callback<void()> finished) {
  const std::string address = Settings::Text("authentication_ServerList");
  if (address.empty()) {  // nobody has told this client of any server
    ServerURL::ServerURLListValid = choice == Choice::Remembered;
    return finished();
  }
  auto response = Web::Send({.address = address, .timeout = AuthServer::kTimeout});
  CoroutineUtils::OnPredicateActive({kNoOwner,
                                     [=] {
                                       const bool taken = TakeServerList(*response, choice);
                                       if (!taken && choice == Choice::Default) {
                                         ServerURL::ServerURLListValid = false;
                                       }
                                       finished();
                                     }},
                                    {kNoOwner, [=] { return response->done; }});
}

}  // namespace

void ServerURL::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  PropertyStore::AddSaveHandler({this, &ServerURL::Save});
  PropertyStore::AddLoadHandler({this, &ServerURL::Load});
}

void ServerURL::LoadServerList(Callback<void()> loaded) {
  ServerURLListValid = true;
  const std::optional<Environments> cached = ParseServerList(Files::Read(CachePath()).value_or(""));
  if (!cached) return DownloadServerList(Choice::Default, std::move(loaded));
  BuildServerList(*cached, Choice::Remembered);
  DownloadServerList(Choice::Remembered, {});
  loaded();
}

void ServerURL::ClearServerListCache() {
  std::error_code ignored;
  std::filesystem::remove(CachePath(), ignored);
}

void ServerURL::RebootAuthentication() {
  AuthenticationManager::Instance->CancelRetry();
  AuthenticationManager::Instance->ClearTokens();
  if (GameSequence::Instance) GameSequence::Instance->ManualDisconnect();
  _onURLsChanged();
}

void ServerURL::Save(PropertyList& properties) {
  properties.AddProperty("ServerRoot", ServerRoot);
  properties.AddProperty("ForumServerUrl", ForumServerUrl);
  properties.AddProperty("CurrentEnvironment", CurrentEnvironment);
}

void ServerURL::Load(const PropertyList& properties, bool) {
  ServerRoot = properties.AsString("ServerRoot", ServerRoot);
  ForumServerUrl = properties.AsString("ForumServerUrl", ForumServerUrl);
  CurrentEnvironment = properties.AsString("CurrentEnvironment", CurrentEnvironment);
}
