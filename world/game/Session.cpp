// Opening a session: the login, the clock, assets, texts and the player's first state.
#include <algorithm>
#include <set>

#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"
#include "engine/values/EnumInfo.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/HeroAvatars.h"
#include "enums/Languages.h"
#include "protocol/Account.h"
#include "protocol/Assets.h"
#include "protocol/Definitions.h"
#include "protocol/Player.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "protocol/StringTable.h"
#include "world/game/LoginDevice.h"
#include "world/game/Players.h"
#include "world/game/Tutorials.h"

namespace {

using Client = PacketServer::Client;

/// By its version the client knows later whether it has this message already.
template <class Message>
void SetVersion(Message& message) {
  // The hash covers the message as it stands, so this must come after the last change to it.
  ByteBuffer body;
  WriteBody(message, body);
  message.hash = CRCUtils::GenerateHashFromData(body);
}

// Appends without looking for an id that is there already, so the order of calls decides which of
// two texts comes last.
void AddTexts(Server::StringTable& table, const ContentBytes& file) {
  ContentFile(file).Value().ForEach([&](const std::string& id, const auto& text) {
    table.strings.push_back({.id = id, .content = text.Text()});
  });
}

// Verification matters only where there is an email: an unverified one with Facebook gives
// FacebookPendingEmailVerification, without it GuestPendingVerification. A verified one gives Full
// or LinkEmail in the same way.
Server::AccountType KindOf(const Authentication::Account& account) {
  using enum Server::AccountType;
  const bool hasEmail = !account.email.empty(), hasFacebook = !account.facebookId.empty();
  if (hasEmail && !account.isVerified) {
    return hasFacebook ? FacebookPendingEmailVerification : GuestPendingVerification;
  }
  if (hasEmail) return hasFacebook ? Full : LinkEmail;
  return hasFacebook ? LinkFacebook : Guest;
}

class Session {
 public:
  explicit Session(LocalWorld& world);

  void LogIn(Client& client, const Server::AuthRequest& request) const;
  void TellTime(Client& client, const Server::SyncClocks& request) const;
  void SendAssets(Client& client, const Server::AssetListRequest& request) const;
  void SendTexts(Client& client, const Server::StringsRequest& request) const;
  void SendDefinitions(Client& client, const Server::RequestGameDefinitions&) const;
  void SendState(Client& client, const Server::RequestInitialData& request);

 private:
  bool IsNew() const { return world_.isNewToPlayers && !isMade_; }
  void MakePlayer(const Server::RequestInitialData& request);
  /// English where there are none in that language, and for each that is missing there.
  Server::StringTable Texts(Languages language) const;
  void AddNames(Server::StringTable& table) const;

  // Must stay the first member: the initialisers of account_, definitions_ and assets_ read from
  // it, and members are initialised in the order they are declared.
  LocalWorld& world_;
  const Server::AuthResponse account_ = world_.Read<Server::AuthResponse>("account");
  // A reference, so SendState sends the player as he is at that moment, with what MakePlayer or
  // ChangeLanguage has changed.
  const Server::Player& player_;
  bool isMade_ = false;
  Server::UpdateGameDefinitions definitions_ =
      world_.Read<Server::UpdateGameDefinitions>("definitions");
  Server::AssetList assets_ = world_.bundles.List();
};

Session::Session(LocalWorld& world) : world_(world), player_(world.Shared<Players>().Me()) {
  assets_.downloadPath = world.WebUrl() + BundleHost::kFolder;
  for (const auto& [type, url] : {std::pair(GlobalSettings::NewsSiteUrl, world.WebUrl() + "/news"),
                                  {GlobalSettings::ForumServerUrl, world.WebUrl() + "/forum"},
                                  {GlobalSettings::ChatServerUrl, world.chat.Url()}}) {
    definitions_.globalSettings.push_back({.type = type, .value = url});
  }
  // Only now are the addresses of this world filled in. They are part of what is hashed, so a
  // client that holds lists with other addresses is seen to need new ones.
  SetVersion(assets_);
  SetVersion(definitions_);
}

void Session::LogIn(Client& client, const Server::AuthRequest& request) const {
  using Server::CloseReason;
  // A client with another protocol is turned away before its token is looked at, so it is told
  // IncompatibleVersion even if the token would be refused as well.
  if (request.ProtoHash != Server::ProtoHash) {
    return client.Close(int(CloseReason::IncompatibleVersion));
  }
  // Zero lets the login go on; any other value is itself the code the connection is closed with.
  if (world_.closesLogins) return client.Close(world_.closesLogins);
  client.account = world_.authentication.Accepts(request.AccessToken);
  if (!client.account) return client.Close(int(CloseReason::Unauthorized));
  world_.authentication.Recognise(client.account, request.deviceId.value_or(""));
  client.isLoggedIn = true;
  world_.game.CloseOthers(client, int(CloseReason::MultipleLogIns));
  world_.TurnTo(client.account);
  world_.Shared<LoginDevice>().id = request.deviceId.value_or("");
  // A copy, since account_ is shared by all logins: the fields of one account must not show up in
  // the answer to the next. If the account is not found, the answer goes out as it was read.
  Server::AuthResponse answer = account_;
  if (const auto account = world_.authentication.Find(client.account)) {
    answer.accountType = KindOf(*account);
    answer.email = account->email;
    answer.facebookId = account->facebookId;
  }
  client.Push(answer);
}

void Session::TellTime(Client& client, const Server::SyncClocks& request) const {
  client.Push(
      Server::SyncClocks{.clientTime = request.clientTime, .serverTime = LocalWorld::Now()});
}

/// A client that holds the list already gets one without an address.
void Session::SendAssets(Client& client, const Server::AssetListRequest& request) const {
  client.Push(request.hash == assets_.hash ? Server::AssetList() : assets_);
}

/// What this world has is called in files of its own.
void Session::AddNames(Server::StringTable& table) const {
  // The set sorts the paths. A directory is read in no specified order, and the order of the texts
  // goes into the table's hash, so without sorting equal files could give different versions.
  std::set<std::filesystem::path> files;
  const std::filesystem::path folder = world_.settings.content / "world/strings";
  for (const auto& entry : std::filesystem::directory_iterator(folder)) files.insert(entry.path());
  for (const auto& file : files) AddTexts(table, {file, Files::Read(file).value()});
}

Server::StringTable Session::Texts(Languages language) const {
  const std::filesystem::path content = world_.settings.content;
  const std::filesystem::path english = content / "strings/EnglishUS.json";
  Server::StringTable table{.language = Languages::EnglishUS};
  AddTexts(table, {english, Files::Read(english).value()});
  AddNames(table);
  const std::filesystem::path own = content / "world/languages" / (EnumName(language) + ".json");
  // Without such a file the table goes out as EnglishUS, whatever language was asked for.
  if (std::optional<std::string> bytes = Files::Read(own)) {
    table.language = language;
    AddTexts(table, {own, std::move(*bytes)});  // the last text of an id counts
  }
  SetVersion(table);
  return table;
}

void Session::SendTexts(Client& client, const Server::StringsRequest& request) const {
  client.Push(Texts(request.language));
}

void Session::SendDefinitions(Client& client, const Server::RequestGameDefinitions&) const {
  client.Push(definitions_);
}

/// Who comes as none of the heroes knows the game, and is not led through it.
void Session::MakePlayer(const Server::RequestInitialData& request) {
  // Set before the avatar is checked: an unknown one, too, makes the player no longer new, and
  // SendState then goes on to the full state instead of asking for CreatePlayer again.
  isMade_ = true;
  const auto& heroes = definitions_.heroAvatars;
  if (!std::ranges::count(heroes, request.avatarId, &Server::HeroAvatarDefinition::avatarId))
    return;
  world_.Shared<Players>().Me().heroInfo->heroAvatar = request.avatarId;
  world_.Shared<Tutorials>().Begin();
}

void Session::SendState(Client& client, const Server::RequestInitialData& request) {
  using Server::StatusCode;
  // Both are needed. With reconnect set but keepsSessions false the client is told FullConnect and
  // gets all that a first connection gets.
  const bool goesOn = request.reconnect && world_.keepsSessions;
  if (request.reconnect) {
    const StatusCode status = goesOn ? StatusCode::QuickReconnect : StatusCode::FullConnect;
    client.Push(Server::SimpleStatus{.statusCode = status});
  }
  // The texts first: definitions have some of them.
  const Server::StringTable texts = Texts(request.language);
  if (request.stringsHash != texts.hash) client.Push(texts);
  if (request.definitionsHash != definitions_.hash) client.Push(definitions_);
  // A new player who still has the Default avatar gets past this line unmade and ends in the block
  // below, which answers CreatePlayer and returns before BeginSession. Any other avatar makes him,
  // so the same request continues with the full state.
  if (IsNew() && request.avatarId != HeroAvatars::Default) MakePlayer(request);
  if (IsNew()) {
    const FTUEPhaseTypes phase = FTUEPhaseTypes::CreatePlayer;
    return client.Push(Server::InitialDataRequestResponse{.ftuePhaseType = phase});
  }
  // Who goes on holds all that he had, also what has gone since: that is named in what he missed.
  std::vector<Packet> missed = world_.game.TakeMissed();
  // A full connect gets the whole state below and needs none of the missed messages. A client that
  // goes on is sent them, ahead of the newer player data.
  if (!goesOn) missed.clear();
  for (Packet& message : missed) client.Push(std::move(message));
  client.Push(Server::UpdatePlayerData{.players = {player_}});
  for (const auto& push : world_.initialState) push(client);
  if (!goesOn) {
    client.Push(Server::InitialDataRequestResponse{.ftuePhaseType = player_.ftuePhaseType});
    client.Push(Server::InitialChatLoginResponse());
  }
  client.BeginSession();
}

// One Session is shared by the handlers bound here: bind_front keeps a copy of the shared pointer
// in each, so it lives as long as they do, and the versions of assets and definitions are worked
// out once for a world.
const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto session = std::make_shared<Session>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, session); };
  world.game.On<Server::AuthRequest>(answer(&Session::LogIn));
  world.game.On<Server::SyncClocks>(answer(&Session::TellTime));
  world.game.On<Server::AssetListRequest>(answer(&Session::SendAssets));
  world.game.On<Server::StringsRequest>(answer(&Session::SendTexts));
  world.game.On<Server::RequestGameDefinitions>(answer(&Session::SendDefinitions));
  world.game.On<Server::RequestInitialData>(answer(&Session::SendState));
  world.game.On<Server::ChangeLanguage>([&world](auto&, const Server::ChangeLanguage& chosen) {
    Server::Player& me = world.Shared<Players>().Me();
    me.language = chosen.language;
    me.languageChat = chosen.languageChat;
    me.translateChat = chosen.translateChat;
  });
  world.game.On<Server::LogoutRequest>([](auto&, const auto&) {});      // the client hangs up
  world.game.On<Server::RegisterPushToken>([](auto&, const auto&) {});  // nothing is pushed there
});

}  // namespace
