// What items do when the player uses them: packs open into his stock, tonics begin a buff.
#include <algorithm>

#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "world/game/Boosts.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

class Items {
 public:
  explicit Items(LocalWorld& world)
      : player_(world.Shared<Players>().Me()),
        stock_(world.Shared<Stock>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")) {
    // The effects are worked out at each call, so a buff drops out when its time is over, without
    // a timer.
    world.Shared<Boosts>().sources.push_back([this] { return EffectsOfBuffs(); });
  }

  // The whole request is checked before anything is paid, so one blocked item refuses all of them
  // and costs nothing. Then each item is opened: a pack goes into the stock, and a buff takes its
  // first content as seconds to run.
  void Use(PacketServer::Client& client, const Server::RequestConsumeResources& request) {
    for (const Server::ResourceAmount& item : request.resources) {
      if (item.amount < 1 || IsBlocked(item.type)) throw std::runtime_error("can't be used now");
    }
    stock_.Pay(request.resources);
    Server::ConsumeResourcesResult result;
    for (const Server::ResourceAmount& item : request.resources) {
      Stock::Amounts contents = stock_.Open(item.type, item.amount);
      if (!IsBuff(item.type)) {
        stock_.GiveWhatFits(contents);
      } else if (!contents.empty()) {
        Begin(item.type, contents.front().amount);
        client.Push(Server::UpdatePlayerData{.players = {player_}});
      }
      result.resources.insert(result.resources.end(), contents.begin(), contents.end());
    }
    stock_.Push(client);
    client.Push(result);
  }

 private:
  Boosts::Effects EffectsOfBuffs() const {
    Boosts::Effects effects;
    for (const Server::ActiveBuff& buff : player_.activeBuffs) {
      if (buff.endTime <= LocalWorld::Now()) continue;
      const auto item =
          std::ranges::find(definitions_.resources, buff.type, &Server::ResourceDefinition::type);
      // A buff whose type has no definition adds no effects, but doesn't fail the call.
      if (item == definitions_.resources.end()) continue;
      effects.insert(effects.end(), item->buffs.begin(), item->buffs.end());
    }
    return effects;
  }
  bool IsBuff(Resources type) const {
    return std::ranges::any_of(definitions_.resources, [&](const auto& one) {
      return one.type == type && one.behaviour == ResourceClasses::StatBuff;
    });
  }
  bool IsBlocked(Resources type) const {
    const auto limits = std::ranges::find(definitions_.buffLimitations, type,
                                          &Server::BuffLimitationDefinition::type);
    // A type without limitations is free to use. Otherwise only buffs that still run can block it,
    // since ended ones may stay in the list until Begin clears them.
    if (limits == definitions_.buffLimitations.end()) return false;
    return std::ranges::any_of(player_.activeBuffs, [&](const Server::ActiveBuff& running) {
      return running.endTime > LocalWorld::Now() &&
             std::ranges::count(limits->blockedBy, running.type) > 0;
    });
  }
  /// One that runs goes on for longer.
  void Begin(Resources type, std::int64_t seconds) {
    // Ended buffs go first. Otherwise one that ended an hour ago would be lengthened from its old
    // end, and 600 seconds more would still leave it in the past.
    std::erase_if(player_.activeBuffs,
                  [](const auto& buff) { return buff.endTime <= LocalWorld::Now(); });
    auto running = std::ranges::find(player_.activeBuffs, type, &Server::ActiveBuff::type);
    if (running == player_.activeBuffs.end()) {
      // A new buff starts with its end at the present, so the line below serves both cases. With
      // 100 seconds left, 600 more make 700, and a new one gets 600.
      player_.activeBuffs.push_back({.type = type, .endTime = LocalWorld::Now()});
      running = std::prev(player_.activeBuffs.end());
    }
    running->endTime += seconds * 1000;
  }

  Server::Player& player_;
  Stock& stock_;
  const Server::UpdateGameDefinitions definitions_;
};

const LocalWorld::Answers items([](LocalWorld& world) {
  world.game.On<Server::RequestConsumeResources>(
      std::bind_front(&Items::Use, &world.Shared<Items>()));
});

}  // namespace
