// Opening a session: the login, the clock, assets, texts and the player's first state.
#include <chrono>

#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/EnumInfo.h"
#include "engine/platform/Files.h"
#include "enums/GlobalSettings.h"
#include "enums/Languages.h"
#include "protocol/Assets.h"
#include "protocol/Definitions.h"
#include "protocol/Player.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "protocol/StringTable.h"
#include "world/LocalWorld.h"

namespace {

using Client = PacketServer::Client;

/// The message with its version, by which the client knows later whether it has it already.
template <class Message>
Message Versioned(Message message) {
  ByteBuffer body;
  WriteBody(message, body);
  message.hash = CRCUtils::GenerateHashFromData(body);
  return message;
}

Server::StringTable Texts(const std::filesystem::path& content, Languages language) {
  const std::filesystem::path file = content / "strings" / (EnumName(language) + ".json");
  std::optional<std::string> bytes = Files::Read(file);
  if (!bytes && language != Languages::EnglishUS) return Texts(content, Languages::EnglishUS);
  Server::StringTable table{.language = language};
  ContentFile({file, bytes.value()}).Value().ForEach([&](const std::string& id, const auto& text) {
    table.strings.push_back({.id = id, .content = text.Text()});
  });
  return Versioned(std::move(table));
}

Server::AssetList Assets(const LocalWorld& world) {
  Server::AssetList assets = world.bundles.List();
  assets.downloadPath = world.WebUrl() + BundleHost::kFolder;
  return Versioned(std::move(assets));
}

Server::UpdateGameDefinitions Definitions(const LocalWorld& world) {
  auto definitions = world.Read<Server::UpdateGameDefinitions>("definitions");
  definitions.globalSettings.push_back(
      {.type = GlobalSettings::ChatServerUrl, .value = world.chat.Url()});
  return Versioned(std::move(definitions));
}

void LogIn(LocalWorld& world, Client& client, const Server::AuthRequest& request,
           const Server::AuthResponse& account) {
  using Server::CloseReason;
  if (request.ProtoHash != Server::ProtoHash) {
    return client.Close(int(CloseReason::IncompatibleVersion));
  }
  if (!world.authentication.Accepts(request.AccessToken)) {
    return client.Close(int(CloseReason::Unauthorized));
  }
  client.isLoggedIn = true;
  client.Push(account);
}

void TellTime(Client& client, const Server::SyncClocks& request) {
  using namespace std::chrono;
  const auto now = system_clock::now().time_since_epoch();
  client.Push(Server::SyncClocks{.clientTime = request.clientTime,
                                 .serverTime = duration_cast<milliseconds>(now).count()});
}

/// A client that holds the list already gets one without an address.
void SendAssets(Client& client, const Server::AssetListRequest& request,
                const Server::AssetList& assets) {
  client.Push(request.hash == assets.hash ? Server::AssetList() : assets);
}

const LocalWorld::Answers session([](LocalWorld& world) {
  world.game.On<Server::AuthRequest>(
      [&world, account = world.Read<Server::AuthResponse>("account")](
          Client& client, const auto& request) { LogIn(world, client, request, account); });
  world.game.On<Server::SyncClocks>(TellTime);
  world.game.On<Server::AssetListRequest>(
      [assets = Assets(world)](Client& client, const auto& request) {
        SendAssets(client, request, assets);
      });
  world.game.On<Server::StringsRequest>([&world](Client& client, const auto& request) {
    client.Push(Texts(world.Content(), request.language));
  });
  world.game.On<Server::RequestGameDefinitions>(
      [definitions = Definitions(world)](Client& client, const auto&) { client.Push(definitions); });
  world.game.On<Server::RequestInitialData>(
      [&world, definitions = Definitions(world), player = world.Read<Server::Player>("player")](
          Client& client, const auto& request) {
        if (request.definitionsHash != definitions.hash) client.Push(definitions);
        Server::StringTable texts = Texts(world.Content(), request.language);
        if (request.stringsHash != texts.hash) client.Push(texts);
        client.Push(Server::UpdatePlayerData{.players = {player}});
        world.PushInitialState(client);
        client.Push(Server::InitialDataRequestResponse{.ftuePhaseType = player.ftuePhaseType});
        client.Push(Server::InitialChatLoginResponse());
      });
});

}  // namespace
