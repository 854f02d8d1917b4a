/*
 * Charges for bringing a squad or an ark home at once by the time still left, in steps whose
 * length is read from the settings at construction, like the free time.
 */
#include "world/game/QuickReturn.h"

#include <algorithm>
#include <cmath>

#include "enums/GlobalSettings.h"
#include "world/game/GameSettings.h"
#include "world/game/Stock.h"

QuickReturn::QuickReturn(LocalWorld& world) : stock_(world.Shared<Stock>()) {
  const GameSettings& settings = world.Shared<GameSettings>();
  // Clients read whole seconds.
  freeSeconds_ = std::floor(settings[GlobalSettings::QuickReturnFreeTimeSeconds]);
  secondsOfStep_ = std::max(1.0, std::floor(settings[GlobalSettings::QuickReturnTimeStepSeconds]));
}

/// The last minutes are free, each step before them costs the same.
void QuickReturn::Pay(PacketServer::Client& client, StoreItems item, const Server::Task& wayHome) {
  const double left = double(wayHome.endTime - LocalWorld::Now()) / 1000;
  if (left <= freeSeconds_) return;
  Server::ResourceAmount price = stock_.PriceOf(item);
  // With steps of 60 seconds, 150 seconds left cost three times the price. Once more than the free
  // seconds are left, those are charged, too.
  price.amount *= std::int64_t(std::ceil(left / secondsOfStep_));
  stock_.Pay({price});
  stock_.Push(client);
}
