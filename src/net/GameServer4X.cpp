/*
 * Owns the connection to the game server and gives the rest of the program static access to it.
 * OnCreate builds it with the table of receivers, which raise messages as events and move the
 * loading bar on, and OnUpdate keeps it running. The answer to the login takes its own path:
 * AuthoriseAccount settles the account, perhaps much later, and the session begins only if the
 * same connection still stands. The address of the last server is kept in the saved properties.
 */
#include "net/GameServer4X.h"

#include <unordered_map>

#include "core/LoadingScreen.h"
#include "core/StartTimes.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/debug/DebugMenu.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/objects/Members.h"
#include "net/Client.h"
#include "protocol/Definitions.h"
#include "protocol/DispatchTable.h"
#include "protocol/Session.h"
#include "saving/PropertyStore.h"

MEMBERS(GameServer4X)

Global<Bindable<std::string>> GameServer4X::ServerName;
Global<std::string> GameServer4X::LastUsedServerURL;
Global<Callback<void(const Server::AuthResponse&, GameServer4X::Authorised)>>
    GameServer4X::AuthoriseAccount(+[](const Server::AuthResponse& answer, Authorised done) {
      done(answer.accountType);
    });

namespace {

constexpr const char* kLastUsedServer = "LastUsedShardURL";

Global<int> fakeObjectId(1);

/// How much of what the server sends to every player after the login this message is.
float PartOfLogin(std::int32_t packetId) {
  static const std::unordered_map<std::int32_t, float> parts{
      {TypeOf<Server::UpdateGameDefinitions>().id, 0.3f},
      {TypeOf<Server::StringTable>().id, 0.1f},
      {TypeOf<Server::UpdateInventoryState>().id, 0.1f},
      {TypeOf<Server::UpdateEquipmentState>().id, 0.1f},
      {TypeOf<Server::UpdateGiftState>().id, 0.1f},
      {TypeOf<Server::UpdateSquadStates>().id, 0.1f},
      {TypeOf<Server::UpdateBaseStates>().id, 0.1f},
      {TypeOf<Server::UpdateEntityState>().id, 0.1f}};
  auto part = parts.find(packetId);
  // A type that is not listed adds nothing. The listed parts make up 1: 0.3 and seven times 0.1.
  return part == parts.end() ? 0 : part->second;
}

void BeginSession(const Server::AuthResponse& answer, Server::AccountType account) {
  // The metrics hear of the answer whatever its status; only status 0 goes on to _onAuthorised.
  MetricsCollector::EnteredGame(account, answer.sessionId.value_or(""));
  if (answer.status == 0) GameServer4X::_onAuthorised(answer);
}

// Being connected is not enough: if the line dropped and opened again, the count is 3 where the
// login had noted 2, and the answer belongs to the old one.
bool IsOpenSince(int opening) {
  Handle<ServerConnection> connection = GameServer4X::Connection();
  if (!connection) return false;
  const Client& client = connection->GetClient();
  return client.ConnectionState() == WebSocket::State::Connected && client.Openings() == opening;
}

/// The account comes first, and may need the player to log in elsewhere. Only then does the session
/// begin, and the server learn of it; unless the connection that it was for is gone.
void OnAuthResponse(const std::shared_ptr<const Server::AuthResponse>& answer,
                    const DispatchComplete& complete) {
  int login = GameServer4X::Connection()->GetClient().Openings();
  // The copies keep the answer alive until the account is settled. The message is completed even
  // if the session does not begin, as its handling is over either way.
  GameServer4X::Authorised done{kNoOwner, [=](Server::AccountType account) {
                                  if (IsOpenSince(login)) BeginSession(*answer, account);
                                  complete(nullptr);
                                }};
  GameServer4X::AuthoriseAccount(*answer, done);
}

}  // namespace

void GameServer4X::OnCreate() {
  MonoSingleton::OnCreate();
  // Only the object that became the instance goes on, so the handlers below are not added for
  // another one.
  if (Instance != this) return;
  connection_ =
      std::make_unique<ServerConnection>(ServerConnection::ConnectionType::Game, Receivers());
  PropertyStore::AddSaveHandler({this, &GameServer4X::Save});
  PropertyStore::AddLoadHandler({this, &GameServer4X::Load});
  GameFacts::GameServer = {kNoOwner, [] { return std::optional<std::string>(LastUsedServerURL); }};
  DebugMenu::AddButton("Net", "Log Sockets", &ServerConnection::SetupLog);
}

DispatchTable GameServer4X::Receivers() {
  DispatchTable table(Server::packets);
  for (const auto type : Server::received) {
    table.OnOpen(type(), [id = type().id](const auto& message, const auto& complete) {
      // Types with no part in the login give 0 and leave the loading screen alone, which matters
      // for messages that come during play.
      if (float part = PartOfLogin(id)) LoadingScreen::Current->BumpProgress(part);
      ServerEvents::Raise(id, message.get());
      complete(nullptr);
    });
  }
  table.OnOpen<Server::AuthResponse>(&OnAuthResponse);
  table.On<Server::NotifyGameDefinitionsReloaded>(
      [](const auto&) { Send(Server::RequestGameDefinitions()); });
  return table;
}

Handle<ServerConnection> GameServer4X::Connection() {
  // Null while there is no instance, so callers have to check. Send makes no such check and needs
  // the instance.
  return Instance ? Handle(Instance->connection_.get()) : nullptr;
}

void GameServer4X::Connect(const std::string& url, const std::string& name) {
  // When no connection is begun, the remembered address and name stay as they were.
  if (!connection_->ConnectToServer(url)) return;
  LastUsedServerURL = url;
  // An empty name keeps the one set before.
  if (!name.empty()) ServerName = name;
  PropertyStore::Save();
}

void GameServer4X::Send(Packet packet, AckHandler acknowledged, Login login) {
  Instance->connection_->Send(std::move(packet), std::move(acknowledged), login);
}

std::string GameServer4X::GetFakeObjectID() {
  // The number is used first and raised afterwards: the first calls give 1, then 2.
  return std::to_string(static_cast<int&>(fakeObjectId)++);
}

void GameServer4X::OnUpdate() {
  connection_->UpdateConnection();
  // Reported again on each update while the login stands, not only when it completes.
  if (connection_->LoginComplete) StartTimes::Reached(StartTimes::Stage::LoggedIn);
}

void GameServer4X::OnPause(bool paused) { connection_->OnPause(paused); }

void GameServer4X::Save(PropertyList& properties) {
  properties.AddProperty(kLastUsedServer, LastUsedServerURL);
}
void GameServer4X::Load(const PropertyList& properties, bool) {
  LastUsedServerURL = properties.AsString(kLastUsedServer);
}
