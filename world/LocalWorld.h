#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <typeindex>

#include "world/Authentication.h"
#include "world/BundleHost.h"
#include "world/MessageFile.h"
#include "world/PacketServer.h"

/// All servers that the client talks to, with a player who lives there: another one for each
/// account, who has the world to himself.
///
/// It is no game: it answers what the client sends with what the client then relies on. Each
/// feature has its answers in a file of its own below world/, and what they say in content/world/:
///
///   static const LocalWorld::Answers squads([](LocalWorld& world) {
///     world.game.On<Server::RequestSquads>(
///         [all = world.Read<Server::UpdateSquadStates>("squads")](auto& client, const auto&) {
///           client.Push(all);
///         });
///   });
class LocalWorld {
 public:
  struct Ports {
    std::uint16_t game = 0, chat = 0, web = 0;  // 0 takes a free one
  };
  struct Settings {
    std::filesystem::path content;
    bool isSecure = true;
    Ports ports = {};
    /// Logins of an earlier run with the same one still count.
    std::string secret = {};
    /// Called by the threads of the servers.
    std::function<void(const std::string& line)> log = [](const std::string&) {};
  };
  struct Answers {
    explicit Answers(void (*add)(LocalWorld& world));
  };

  explicit LocalWorld(Settings settings);

  /// What content/world/<name>.json holds.
  template <class Message>
  Message Read(const std::string& name) const {
    return ReadBody<Message>(BodyOf(name, TypeName(typeid(Message))));
  }

  Ports UsedPorts() const;
  /// Where the authentication service and the bundles are.
  std::string WebUrl() const { return web_.HttpUrl(); }
  /// The client's settings for this world, by their names.
  std::map<std::string, std::string> ClientSettings() const;

  const Settings settings;
  /// Nothing where connections are not secure.
  const std::optional<Certificate> certificate;
  Authentication authentication;
  /// Whoever has this account plays from now on. Only for the answer to his login.
  void TurnTo(int account);
  int Player() const { return player_; }
  /// With this code every login ends, during maintenance for example; 0 for none.
  std::atomic<int> closesLogins = 0;
  /// Who comes back soon goes on where he was.
  std::atomic<bool> keepsSessions = true;
  /// Whose account is new has no player yet, and makes one.
  std::atomic<bool> isNewToPlayers = false;
  BundleHost bundles;
  /// What several features work with, the stock for example: made when the first of them asks, from
  /// this world. Only for answers and those who add them.
  template <class T>
  T& Shared() {
    std::shared_ptr<void>& thing = shared_[typeid(T)];
    if (!thing) thing = std::make_shared<T>(*this);
    return *static_cast<T*>(thing.get());
  }

  /// By this world's clock, in milliseconds since 1970.
  static std::int64_t Now();

 private:
  mutable std::mutex reading_;
  mutable std::map<std::pair<int, std::string>, std::string> bodies_;  // of the files, by player
  std::map<std::type_index, std::shared_ptr<void>> shared_;
  using InitialState = std::vector<std::function<void(PacketServer::Client&)>>;
  std::atomic<int> player_ = 1;  // the number of his account
  std::map<int, std::pair<decltype(shared_), InitialState>> others_;

 public:
  /// Called after each login, to push what a player starts with. Each feature adds its own.
  InitialState initialState;
  PacketServer game, chat;

 private:
  /// Many features read the same files: each is translated once. Any thread may ask.
  const std::string& BodyOf(const std::string& name, const std::string& type) const;
  PacketServer::Settings Speaking(PacketTypes types, std::int32_t login, std::uint16_t port,
                                  const std::string& name);
  HttpAnswer Answer(const HttpRequest& request);

  WebSocketServer web_;  // last: its thread uses the others
};
