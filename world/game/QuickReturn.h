#pragma once

#include "protocol/Squads.h"
#include "world/LocalWorld.h"

class Stock;
enum class StoreItems : std::int32_t;

/// What the player pays to have a squad or an ark at home at once.
class QuickReturn {
 public:
  explicit QuickReturn(LocalWorld& world);

  /// The request fails where he can't.
  void Pay(PacketServer::Client& client, StoreItems item, const Server::Task& wayHome);

 private:
  Stock& stock_;
  double freeSeconds_ = 0, secondsOfStep_ = 1;
};
