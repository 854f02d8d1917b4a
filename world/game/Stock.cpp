// What the player owns, and how it grows.
#include "world/game/Stock.h"

#include <cmath>

#include "protocol/Definitions.h"
#include "world/Luck.h"

Stock::Stock(const LocalWorld& world) {
  const auto definitions = world.Read<Server::UpdateGameDefinitions>("definitions");
  for (const Server::ResourceDefinition& one : definitions.resources) {
    prices_[one.type] = {one.premiumCostMultiplier, one.premiumCostExponent};
    production_[one.type] = {one.tick ? one.resourceRate + one.mapResourceRate : 0, one.maxAmount};
  }
  for (const Server::StoreItem& item : definitions.storeItems) {
    items_[item.type] = {.type = item.currency, .amount = item.cost};
  }
  for (const Server::ResourceEffectDefinition& item : definitions.resourceEffects) {
    for (std::size_t i = 0; i < item.resourceType.size() && i < item.amount.size(); ++i) {
      const Server::ResourceAmount content{
          .type = item.resourceType[i],
          .amount = item.amount[i],
          .level = i < item.minLevel.size() ? item.minLevel[i] : 0};
      if (i < item.chance.size() && item.chance[i] < 1) {
        lucky_[item.type].emplace_back(content, item.chance[i]);
      } else {
        contents_[item.type].push_back(content);
      }
    }
  }
  for (Server::ResourceInventoryInfo& one :
       world.Read<Server::UpdatePlayerResources>("stock").resources) {
    one.lastUpdate = LocalWorld::Now();
    all_[one.type] = std::move(one);
  }
}

Server::ResourceInventoryInfo& Stock::Now(Resources type) {
  Server::ResourceInventoryInfo& one = all_[type];
  one.type = type;
  const Production& production = production_[type];
  const std::int64_t now = LocalWorld::Now();
  if (production.hourly < 1 || one.amount >= production.limit) {
    one.lastUpdate = now;
    return one;
  }
  constexpr std::int64_t hour = 3'600'000;
  const std::int64_t produced = (now - one.lastUpdate) * production.hourly / hour;
  one.amount = std::int32_t(std::min(one.amount + produced, production.limit));
  one.lastUpdate += produced * hour / production.hourly;
  return one;
}

std::int32_t& Stock::CountOf(Resources type, std::int32_t level) {
  Server::ResourceInventoryInfo& one = Now(type);
  if (level < 1) return one.amount;
  const auto levels = std::max(one.levels.size(), std::size_t(level));
  one.levels.resize(levels);
  return one.levels[std::size_t(level - 1)];
}

Server::ResourceAmount Stock::PriceOf(StoreItems item) const {
  const auto price = items_.find(item);
  return price == items_.end() ? throw std::runtime_error("has no price") : price->second;
}

void Stock::Pay(const Amounts& costs) {
  std::map<std::pair<Resources, std::int32_t>, std::int64_t> totals;
  for (const Server::ResourceAmount& cost : costs) totals[{cost.type, cost.level}] += cost.amount;
  for (const auto& [what, total] : totals) {
    if (total < 0 || CountOf(what.first, what.second) < total) {
      throw std::runtime_error("not enough");
    }
  }
  for (const auto& [what, total] : totals) Add(what.first, what.second, -total);
}

void Stock::Give(const Amounts& gains) {
  for (const Server::ResourceAmount& gain : gains) Add(gain.type, gain.level, gain.amount);
}

void Stock::GiveWhatFits(Amounts& gains) {
  for (Server::ResourceAmount& gain : gains) {
    if (production_[gain.type].limit < 1) continue;
    gain.amount = std::min(gain.amount, std::max<std::int64_t>(RoomFor(gain.type), 0));
  }
  Give(gains);
}

void Stock::Discard(Resources type, std::int32_t level, std::int32_t amount) {
  Pay({{.type = type, .amount = amount == 0 ? CountOf(type, level) : amount, .level = level}});
}

void Stock::Add(Resources type, std::int32_t level, std::int64_t amount) {
  CountOf(type, 0) += std::int32_t(amount);
  if (level > 0) CountOf(type, level) += std::int32_t(amount);
  changed_.insert(type);
}

std::int64_t Stock::PriceOf(Resources type, std::int64_t amount) const {
  const auto found = prices_.find(type);
  if (found == prices_.end() || amount == 0) return 0;
  return std::llrint(std::pow(float(amount) * found->second.multiplier, found->second.exponent));
}

void Stock::SetProduction(Resources type, std::int64_t hourly, std::int64_t limit) {
  Now(type);
  production_[type] = {hourly, limit};
  changed_.insert(type);
}

Stock::Amounts Stock::ContentsOf(Resources item, std::int64_t count) const {
  const auto found = contents_.find(item);
  if (found == contents_.end()) return {};
  Amounts contents = found->second;
  for (Server::ResourceAmount& one : contents) one.amount *= count;
  return contents;
}

Stock::Amounts Stock::Open(Resources item, std::int64_t count) {
  Amounts contents = ContentsOf(item, count);
  for (const auto& [gain, chance] : lucky_[item]) {
    std::int64_t found = 0;
    for (std::int64_t i = 0; i < count; ++i) found += Luck::Favours(chance);
    if (found < 1) continue;
    contents.push_back(gain);
    contents.back().amount *= found;
  }
  return contents;
}

Server::UpdatePlayerResources Stock::Changes() {
  Server::UpdatePlayerResources update;
  for (Resources type : changed_) update.resources.push_back(Now(type));
  changed_.clear();
  return update;
}

void Stock::PushAll(PacketServer::Client& client) {
  for (const auto& [type, one] : all_) changed_.insert(type);
  Server::UpdatePlayerResources update{.resetMissing = true};
  for (Resources type : changed_) update.resources.push_back(Now(type));
  changed_.clear();
  client.Push(update);
}

namespace {

const LocalWorld::Answers stock([](LocalWorld& world) {
  Stock& stock = world.Shared<Stock>();
  world.initialState.push_back([&](auto& client) { stock.PushAll(client); });
  world.game.On<Server::DiscardResources>([&](auto& client, const auto& request) {
    stock.Discard(request.type, request.level, request.amount);
    stock.Push(client);
  });
});

}  // namespace
