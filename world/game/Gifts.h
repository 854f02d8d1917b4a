#pragma once

#include "protocol/Cards.h"
#include "protocol/Rewards.h"
#include "world/LocalWorld.h"

/// The player's inbox. Features put into it what he has won.
class Gifts {
 public:
  explicit Gifts(LocalWorld& world);

  /// Gives it an id and tells the client. Its cards are these, or else any of their kinds.
  void Add(Server::Gift gift, std::vector<Server::Card> cards = {});

  void TellAll(PacketServer::Client& client) const;
  void Claim(PacketServer::Client& client, const Server::ClaimGift& request);
  void RemoveExpired(PacketServer::Client& client, const Server::RemoveExpiredGifts& request);

 private:
  LocalWorld& world_;
  std::map<std::string, Server::Gift> all_;
  std::map<std::string, std::vector<Server::Card>> cards_;  // by the gift's id
  int added_ = 0;
};
