#include "net/GameServer4X.h"

#include "core/LoadingScreen.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/objects/Members.h"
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

void BeginSession(const Server::AuthResponse& answer, Server::AccountType account) {
  MetricsCollector::EnteredGame(account, answer.sessionId.value_or(""));
  if (answer.status == 0) GameServer4X::_onAuthorised(answer);
}

/// The account comes first, and may need the player to log in elsewhere. Only then does the session
/// begin, and the server learn of it.
void OnAuthResponse(const std::shared_ptr<const Server::AuthResponse>& answer,
                    const DispatchComplete& complete) {
  GameServer4X::Authorised done{kNoOwner, [=](Server::AccountType account) {
                                  BeginSession(*answer, account);
                                  complete(nullptr);
                                }};
  GameServer4X::AuthoriseAccount(*answer, done);
}

}  // namespace

void GameServer4X::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  connection_ =
      std::make_unique<ServerConnection>(ServerConnection::ConnectionType::Game, Receivers());
  PropertyStore::AddSaveHandler({this, &GameServer4X::Save});
  PropertyStore::AddLoadHandler({this, &GameServer4X::Load});
  GameFacts::GameServer = {kNoOwner, [] { return std::optional<std::string>(LastUsedServerURL); }};
}

DispatchTable GameServer4X::Receivers() {
  DispatchTable table(Server::packets);
  ForEach([&]<class Message>(ServerEvent<Message>& event) {
    table.On<Message>([&event](const auto& message) { event(*message); });
  });
  table.OnOpen<Server::AuthResponse>(&OnAuthResponse);
  table.On<Server::NotifyGameDefinitionsReloaded>(
      [](const auto&) { Send(Server::RequestGameDefinitions()); });

  // What the server sends to every player after the login.
  auto isPart = [&]<class Message>(ServerEvent<Message>& event, float ofWhole) {
    table.On<Message>([&event, ofWhole](const auto& message) {
      LoadingScreen::Current->BumpProgress(ofWhole);
      event(*message);
    });
  };
  isPart(_onUpdateGameDefinitions, 0.3f);
  isPart(_onStringTable, 0.1f);
  isPart(_onUpdateInventoryState, 0.1f);
  isPart(_onUpdateEquipmentState, 0.1f);
  isPart(_onUpdateGiftState, 0.1f);
  isPart(_onUpdateSquadStates, 0.1f);
  isPart(_onUpdateBaseStates, 0.1f);
  isPart(_onUpdateEntityState, 0.1f);
  return table;
}

Handle<ServerConnection> GameServer4X::Connection() {
  return Instance ? Handle(Instance->connection_.get()) : nullptr;
}

void GameServer4X::Connect(const std::string& url, const std::string& name) {
  LastUsedServerURL = url;
  connection_->ConnectToServer(url);
  if (!name.empty()) ServerName = name;
  PropertyStore::Save();
}

void GameServer4X::Send(Packet packet, AckHandler acknowledged, Login login) {
  Instance->connection_->Send(std::move(packet), std::move(acknowledged), login);
}

std::string GameServer4X::GetFakeObjectID() {
  return std::to_string(static_cast<int&>(fakeObjectId)++);
}

void GameServer4X::OnUpdate() { connection_->UpdateConnection(); }

void GameServer4X::OnPause(bool paused) {
  paused ? MetricsCollector::ApplicationPaused() : MetricsCollector::ApplicationResumed();
  connection_->OnPause(paused);
}

void GameServer4X::Save(PropertyList& properties) {
  properties.AddProperty(kLastUsedServer, LastUsedServerURL);
}
void GameServer4X::Load(const PropertyList& properties, bool) {
  LastUsedServerURL = properties.AsString(kLastUsedServer);
}
