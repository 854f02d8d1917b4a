#pragma once

#include "protocol/Rewards.h"
#include "world/LocalWorld.h"

/// The player's inbox. Features put into it what he has won.
class Gifts {
 public:
  explicit Gifts(LocalWorld& world);

  /// Gives it an id and tells the client.
  void Add(Server::Gift gift);

  void TellAll(PacketServer::Client& client) const;
  void Claim(PacketServer::Client& client, const Server::ClaimGift& request);
  void RemoveExpired(PacketServer::Client& client, const Server::RemoveExpiredGifts& request);

 private:
  LocalWorld& world_;
  std::map<std::string, Server::Gift> all_;
  int added_ = 0;
};
