#pragma once

#include "protocol/Resources.h"
#include "protocol/Shared.h"
#include "world/LocalWorld.h"

enum class StoreItems : std::int32_t;

/// What the player owns. Every feature pays from here and gives to it, and then tells the client.
class Stock {
 public:
  using Amounts = std::vector<Server::ResourceAmount>;

  explicit Stock(const LocalWorld& world);

  /// Takes all or nothing: where something is missing, the request fails.
  void Pay(const Amounts& costs);
  void Give(const Amounts& gains);
  /// The rest is lost, of which the player was warned: what he has got is left in `gains`.
  void GiveWhatFits(Amounts& gains);
  /// 0 is all there is, at that level.
  void Discard(Resources type, std::int32_t level, std::int32_t amount);
  std::int32_t AmountOf(Resources type) { return Now(type).amount; }
  /// How much more of it he can have.
  std::int64_t RoomFor(Resources type) { return production_[type].limit - AmountOf(type); }
  /// In gold, for who wants so much of it at once; time is Duration, in seconds.
  std::int64_t PriceOf(Resources type, std::int64_t amount) const;
  /// The request fails for what is not sold.
  Server::ResourceAmount PriceOf(StoreItems item) const;
  /// What is certainly in so many items.
  Amounts ContentsOf(Resources item, std::int64_t count) const;
  /// With what is in some of them only.
  Amounts Open(Resources item, std::int64_t count);

  /// From now on so much of it grows in an hour, up to that limit; without growth it's the most that
  /// he can have.
  void SetProduction(Resources type, std::int64_t hourly, std::int64_t limit);

  /// What has changed since the client was told last.
  void Push(PacketServer::Client& client) { client.Push(Changes()); }
  Server::UpdatePlayerResources Changes();
  void PushAll(PacketServer::Client& client);

 private:
  struct Price {
    float multiplier = 0, exponent = 0;
  };
  struct Production {
    std::int64_t hourly = 0, limit = 0;
  };
  Server::ResourceInventoryInfo& Now(Resources type);
  /// At that level, for items that have levels; 0 is the whole stock.
  std::int32_t& CountOf(Resources type, std::int32_t level);
  void Add(Resources type, std::int32_t level, std::int64_t amount);

  std::map<Resources, Server::ResourceInventoryInfo> all_;
  std::map<Resources, Price> prices_;
  std::map<StoreItems, Server::ResourceAmount> items_;
  std::map<Resources, Production> production_;
  std::map<Resources, Amounts> contents_;
  std::map<Resources, std::vector<std::pair<Server::ResourceAmount, float>>> lucky_;  // by chance
  std::set<Resources> changed_;
};
