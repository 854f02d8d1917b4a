/*
 * Finds out which authentication server and forum to use, from a list of environments written as
 * JSON. LoadServerList reads the device's copy of the list and also downloads a new one; both pass
 * through ParseServerList and BuildServerList, which picks an environment and puts its addresses
 * into the static globals by way of Use. The key of the chosen environment is saved with the
 * addresses, so that the next run finds it in the list again. A button in the debug menu can
 * switch by hand, which also restarts the authentication.
 */
#include "session/ServerURL.h"

#include <algorithm>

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

std::filesystem::path CachePath() { return Folders::persistentData / "AuthServerList"; }

// A single entry that lacks its name, url or forum makes the whole result empty, so nobody works
// with half a list. A record with no entries still counts as a list.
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
                          // The world used last was reached through the environment that is being
                          // left, so it must not be found again by its address in the new one.
                          GameServer4X::LastUsedServerURL = "";
                          // Comes before the reboot, whose event tells listeners that the
                          // addresses have changed: they have to find the new ones.
                          Use(environment);
                          ServerURL::RebootAuthentication();
                        }});
}

// Looks for the remembered key first. With "b" remembered and a list of "a" (default) and "c",
// mayLeave leads to "a"; without it nothing is chosen, and the addresses stay as they were. An
// empty key takes the default in either case. Where the key is still listed, Use runs all the
// same, since the list may have a new address for it.
void BuildServerList(const Environments& environments, bool mayLeave) {
  const std::string remembered = ServerURL::CurrentEnvironment;
  auto chosen = std::ranges::find(environments, remembered, &ServerAddress::key);
  if (chosen == environments.end() && (mayLeave || remembered.empty())) {
    chosen = std::ranges::find(environments, true, &ServerAddress::defaultServer);
  }
  if (chosen != environments.end()) Use(*chosen);
  for (const ServerAddress& environment : environments) AddToDebugMenu(environment);
}

void TakeServerList(const WebResponse& response, bool mayLeave) {
  if (response.status != 200) {
    return Log::Warning(Format("There is no list of authentication servers: {0} {1}",
                               response.status, response.error));
  }
  const std::optional<Environments> environments = ParseServerList(response.body);
  if (!environments) return Log::Warning("The list of authentication servers can't be read");
  // Written only after it could be parsed, so a broken answer never replaces a copy that works.
  // The body is kept as it came, for ParseServerList to read at the next start.
  Files::Write(CachePath(), response.body);
  BuildServerList(*environments, mayLeave);
  ServerURL::ServerURLListValid = true;
}

void DownloadServerList(bool mayLeave, Callback<void()> finished) {
  const std::string address = Settings::Text("authentication_ServerList");
  if (address.empty()) return finished();  // nobody has told this client of any server
  auto response = Web::Send({.address = address, .timeout = AuthServer::kTimeout});
  CoroutineUtils::OnPredicateActive({kNoOwner,
                                     [=] {
                                       TakeServerList(*response, mayLeave);
                                       // Called after a failure, too. Whoever waits learns from
                                       // ServerURLListValid whether there is a list.
                                       finished();
                                     }},
                                    {kNoOwner, [=] { return response->done; }});
}

}  // namespace

void ServerURL::OnCreate() {
  MonoSingleton::OnCreate();
  // A second instance must not register, or the properties would be saved and loaded twice.
  if (Instance != this) return;
  PropertyStore::AddSaveHandler({this, &ServerURL::Save});
  PropertyStore::AddLoadHandler({this, &ServerURL::Load});
}

void ServerURL::LoadServerList(Callback<void()> loaded, bool anew) {
  const std::optional<Environments> cached = ParseServerList(Files::Read(CachePath()).value_or(""));
  ServerURLListValid = cached.has_value();
  // The copy may be old, so a missing key is no reason yet to leave the environment.
  if (cached) BuildServerList(*cached, /*mayLeave=*/false);
  if (anew || !cached) return DownloadServerList(/*mayLeave=*/true, std::move(loaded));
  // The game goes on with the copy while the download runs, so the new list may update the
  // addresses of the current environment but not move the player to another.
  DownloadServerList(/*mayLeave=*/false, {});
  loaded();
}

// The retry is cancelled before the tokens go, so that it doesn't ask for others in between. The
// event comes last, when nothing of the old session is left to its listeners.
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
  // The present values serve as defaults: a file without these properties changes nothing.
  ServerRoot = properties.AsString("ServerRoot", ServerRoot);
  ForumServerUrl = properties.AsString("ForumServerUrl", ForumServerUrl);
  CurrentEnvironment = properties.AsString("CurrentEnvironment", CurrentEnvironment);
}
