#pragma once

#include <functional>

#include "protocol/Alliance.h"
#include "protocol/Player.h"
#include "protocol/Rankings.h"
#include "world/LocalWorld.h"

/// Everybody who lives in this world. Their records stay where they are.
class Players {
 public:
  explicit Players(const LocalWorld& world);

  /// The one who plays here.
  Server::Player& Me() { return all_.front(); }
  const std::vector<Server::Player>& All() const { return all_; }
  /// Null for an unknown one.
  Server::Player* Find(const std::string& id);
  /// The request fails for an unknown one.
  Server::Player& At(const std::string& id);
  /// Their ids.
  std::vector<std::string> MembersOf(const std::string& allianceId) const;
  bool IsTaken(const std::string& name) const;
  /// What its members and its land make it.
  Server::AlliancePower PowerOf(const Server::Alliance& alliance);
  /// How many others have more power than that.
  int CountStronger(std::int64_t power) const;

  /// The player has another name. The chat fills it in.
  std::function<void(const Server::Player&)> renamed = [](const auto&) {};
  /// Called when the player has joined an alliance or left his own: what its members know and talk
  /// about is his, too.
  std::vector<std::function<void(const std::string& allianceId)>> allianceWatchers;

 private:
  std::vector<Server::Player> all_;
};
