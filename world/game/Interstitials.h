#pragma once

#include "protocol/Interstitials.h"
#include "world/LocalWorld.h"

/// The pop-ups that wait for the player. Features queue theirs. Each comes once, but for
/// advertisements that he has closed without looking into them.
class Interstitials {
 public:
  explicit Interstitials(LocalWorld& world);

  /// Gives it an id and tells the client.
  void Add(Server::Interstitial interstitial);

  void TellAll(PacketServer::Client& client) const;
  void RecordView(PacketServer::Client& client, const Server::RecordInterstitialView& view);

 private:
  PacketServer& game_;
  std::vector<Server::Interstitial> all_;
  int added_ = 0;
};
