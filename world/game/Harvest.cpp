// What the city yields and has room for: more with each level of its buildings and of research, and
// while the player oversees a building.
#include <algorithm>

#include "enums/EffectTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "world/game/GameSettings.h"
#include "world/game/Holdings.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

/// In percent, by research.
struct Bonuses {
  Resources type;
  GlobalSettings yield, room;
};
constexpr Bonuses kBonuses[] = {{Resources::Wood, GlobalSettings::CityWoodProductionBonus,
                                 GlobalSettings::ResourceStorageWoodBonus},
                                {Resources::Stone, GlobalSettings::CityStoneProductionBonus,
                                 GlobalSettings::ResourceStorageStoneBonus},
                                {Resources::Iron, GlobalSettings::CityIronProductionBonus,
                                 GlobalSettings::ResourceStorageIronBonus}};

class Harvest {
 public:
  explicit Harvest(LocalWorld& world)
      : game_(world.game),
        stock_(world.Shared<Stock>()),
        holdings_(world.Shared<Holdings>()),
        settings_(world.Shared<GameSettings>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        first_(Effects()) {
    world.Shared<Progress>().watchers.push_back([this] { Update(); });
  }

  /// Who has read the definitions hears what has changed since.
  void TellAll(Client& client) const {
    if (!told_.resources.empty()) client.Push(told_);
  }

 private:
  /// By the kind of effect, and what it is about.
  using Sums = std::map<std::pair<EffectTypes, std::int32_t>, double>;

  Sums Effects() const {
    using enum EffectTypes;
    Sums sums;
    for (const Server::Entity& thing : holdings_.all) {
      const auto kind =
          std::ranges::find(definitions_.entities, thing.type, &Server::EntityDefinition::type);
      if (kind == definitions_.entities.end()) continue;
      const bool isOverseen = thing.oversight && thing.oversight->endTime > LocalWorld::Now();
      const double gain =
          isOverseen ? settings_[GlobalSettings::ProductionFacilityOversightBonus] / 100 : 0;
      for (const Server::EntityUpgradeDefinition& level : kind->upgrades) {
        if (level.level > thing.level) continue;
        for (const Server::EffectDefinition& effect : level.effects) {
          const bool isSetting = effect.type == GlobalSetting;
          const auto about =
              isSetting ? std::int32_t(effect.settingType) : std::int32_t(effect.resourceType);
          sums[{effect.type, about}] += effect.delta * (effect.type == ResourceRate ? 1 + gain : 1);
        }
      }
    }
    return sums;
  }

  /// The definitions count what the player has at first.
  void Update() {
    using enum EffectTypes;
    Sums now = Effects();
    if (now == last_) return;
    last_ = now;
    const auto gain = [&](EffectTypes type, auto about) {
      const std::pair key(type, std::int32_t(about));
      return now[key] - (first_.contains(key) ? first_.at(key) : 0);
    };
    told_ = {};
    for (const Server::ResourceDefinition& one : definitions_.resources) {
      const Server::ResourceOverride changed{
          .type = one.type,
          .resourceRate = one.resourceRate + std::int32_t(gain(ResourceRate, one.type)),
          .mapResourceRate = one.mapResourceRate,
          .maxAmount = one.maxAmount + std::int32_t(gain(MaxResourceAmount, one.type))};
      double yield = 1, room = 1;
      for (const Bonuses& bonus : kBonuses) {
        if (bonus.type != one.type) continue;
        for (auto [setting, factor] : {std::pair(bonus.yield, &yield), {bonus.room, &room}}) {
          const double percent = std::max(0.0, settings_[setting] + gain(GlobalSetting, setting));
          *factor += percent / 100;
          told_.globalSettings.push_back(
              {.type = setting, .value = std::to_string(std::int32_t(percent))});
        }
      }
      told_.resources.push_back(changed);
      if (!one.tick) continue;
      stock_.SetProduction(one.type,
                           std::int64_t(changed.resourceRate * yield) + changed.mapResourceRate,
                           std::int64_t(changed.maxAmount * room));
    }
    game_.Tell(stock_.Changes());
    game_.Tell(told_);
  }

  PacketServer& game_;
  Stock& stock_;
  const Holdings& holdings_;
  const GameSettings& settings_;
  const Server::UpdateGameDefinitions definitions_;
  const Sums first_;
  Sums last_ = first_;
  Server::GameDefinitionsOverrides told_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto harvest = std::make_shared<Harvest>(world);
  world.initialState.push_back(std::bind_front(&Harvest::TellAll, harvest));
});

}  // namespace
