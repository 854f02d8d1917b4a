// What the player has more of with each level of his buildings and of research, by his land and by
// boosts, as a member of his alliance, and while he oversees a building: yield, room and speed.
#include <algorithm>

#include "enums/EffectTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "world/game/AllianceRecords.h"
#include "world/game/Boosts.h"
#include "world/game/GameSettings.h"
#include "world/game/Holdings.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

/// In percent, by research: of the city, of its stores, and of resource bases.
struct Bonuses {
  Resources type;
  GlobalSettings yield, room, gathering;
};
// A resource without a row here gets none of these bonuses.
constexpr Bonuses kBonuses[] = {
    {Resources::Wood, GlobalSettings::CityWoodProductionBonus,
     GlobalSettings::ResourceStorageWoodBonus, GlobalSettings::ResourceBaseGatheringWoodBonus},
    {Resources::Stone, GlobalSettings::CityStoneProductionBonus,
     GlobalSettings::ResourceStorageStoneBonus, GlobalSettings::ResourceBaseGatheringStoneBonus},
    {Resources::Iron, GlobalSettings::CityIronProductionBonus,
     GlobalSettings::ResourceStorageIronBonus, GlobalSettings::ResourceBaseGatheringIronBonus}};

class Harvest {
 public:
  explicit Harvest(LocalWorld& world)
      : game_(world.game),
        stock_(world.Shared<Stock>()),
        holdings_(world.Shared<Holdings>()),
        land_(world.Shared<Land>()),
        settings_(world.Shared<GameSettings>()),
        boosts_(world.Shared<Boosts>()),
        me_(world.Shared<Players>().Me()),
        alliances_(world.Shared<AllianceRecords>().all),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        first_(Effects()) {
    world.Shared<Progress>().watchers.push_back([this] { Update(); });
  }

  /// The definitions are the same for everybody.
  void TellAll(Client& client) {
    // Reckoned anew, since land, boosts or oversight may have changed since the last update.
    Apply(Effects());
    client.Push(told_);
  }

 private:
  /// By the kind of effect, and what it is about.
  using Sums = std::map<std::pair<EffectTypes, std::int32_t>, double>;

  Sums Effects() const {
    const std::int64_t now = LocalWorld::Now();
    Sums sums;
    const auto add = [&](const std::vector<Server::EffectDefinition>& effects, double factor) {
      using enum EffectTypes;
      for (const Server::EffectDefinition& effect : effects) {
        // The second number of the key is a setting or a resource, depending on the first.
        const auto about = effect.type == GlobalSetting ? std::int32_t(effect.settingType)
                                                        : std::int32_t(effect.resourceType);
        // Several sources of the same effect add up. The factor raises rates only; room and
        // settings stay as they are defined.
        sums[{effect.type, about}] += effect.delta * (effect.type == ResourceRate ? factor : 1);
      }
    };
    for (const Server::Entity& thing : holdings_.all) {
      const auto kind =
          std::ranges::find(definitions_.entities, thing.type, &Server::EntityDefinition::type);
      if (kind == definitions_.entities.end()) continue;
      const bool isOverseen = thing.oversight && thing.oversight->endTime > now;
      // 25 percent make 0.25, so the rates of this building count 1.25 times while the oversight
      // lasts.
      const double gain =
          isOverseen ? settings_[GlobalSettings::ProductionFacilityOversightBonus] / 100 : 0;
      for (const Server::EntityUpgradeDefinition& level : kind->upgrades) {
        // Levels add up: a building of level 3 has the effects of levels 1, 2 and 3, so each
        // definition holds only what its level adds.
        if (level.level <= thing.level) add(level.effects, 1 + gain);
      }
    }
    for (const auto& [cell, tile] : land_.Tiles()) {
      if (land_.OwnerOf(tile) == me_.playerId) add(YieldOf(tile), 1);
    }
    add(boosts_.Now(), 1);
    return sums;
  }

  /// A resource base gathers more of what its land gives; the other buildings leave nothing of it.
  Boosts::Effects YieldOf(const Server::TileData& tile) const {
    const auto land =
        std::ranges::find(definitions_.terrain, tile.terrainType, &Server::TerrainDefinition::type);
    const auto wear = std::size_t(tile.degradationLevel);
    // Land that is worn beyond the defined levels gives nothing. The cast turns a negative wear
    // into a huge number, which ends here too.
    if (land == definitions_.terrain.end() || wear >= land->levels.size()) return {};
    // A copy, as the loop changes it; the definitions must stay as they are for the next
    // reckoning.
    Boosts::Effects yield = land->levels[wear].effects;
    for (const Server::BaseTileData& base : tile.bases) {
      using enum Entities;
      if (base.baseType == ResourceBase) {
        for (Server::EffectDefinition& effect : yield) effect.delta += GatheredMore(effect);
      } else if (base.baseType == City || base.baseType == FrontierBase ||
                 base.baseType == DefenceBase || base.baseType == Catapult) {
        // This also drops what a resource base listed earlier on the same tile has added.
        return {};
      }
    }
    return yield;
  }
  std::int32_t GatheredMore(const Server::EffectDefinition& effect) const {
    const auto bonus = std::ranges::find(kBonuses, effect.resourceType, &Bonuses::type);
    if (bonus == std::end(kBonuses)) return 0;
    // The two percentages are added to each other first, and the fraction is cut off at the end:
    // 50 with 10 and 5 percent gives 7 more.
    const double percent =
        settings_[GlobalSettings::ResourceBaseResourceBonusPercent] + settings_[bonus->gathering];
    return std::int32_t(effect.delta * percent / 100);
  }

  /// In an hour. The client counts it by itself.
  std::int64_t ShareOf(Resources type) const {
    const auto own = std::ranges::find_if(
        alliances_, [&](const auto& one) { return one.allianceId == me_.allianceId; });
    // Without an alliance, or with one that isn't in the records, there is no share.
    if (own == alliances_.end()) return 0;
    double share = 0;
    for (const Server::HarvestEfficiencyBonus& one : own->harvestEfficiencyBonuses) {
      if (one.resourceType == type) share += one.amount;
    }
    // A share of 200 at a rate of 10 percent and a scaling of 2 gives 40.
    return std::int64_t(share * settings_[GlobalSettings::GuildHallHarvestBonusRate] / 100 *
                        settings_[GlobalSettings::AllianceHarvestBonusScaling]);
  }

  void Update() {
    const Sums now = Effects();
    // The alliance is compared by itself, because its share isn't among the sums.
    if (now == last_ && me_.allianceId == lastAlliance_) return;
    // Has to come first, since it changes both what the stock reports and what `told_` holds.
    Apply(now);
    game_.Tell(stock_.Changes());
    game_.Tell(told_);
  }

  static double Sum(const Sums& sums, EffectTypes type, auto about) {
    const auto found = sums.find({type, std::int32_t(about)});
    return found == sums.end() ? 0 : found->second;
  }

  /// Yield and room are defined as the buildings have them that the player begins with.
  void Apply(const Sums& now) {
    using enum EffectTypes;
    last_ = now;
    lastAlliance_ = me_.allianceId;
    // Only the growth since the start is added to a definition: a sum of 100 then and 160 now
    // makes 60 more.
    const auto gain = [&](EffectTypes type, Resources about) {
      return std::int32_t(Sum(now, type, about) - Sum(first_, type, about));
    };
    told_ = {};
    for (const auto& [effect, sum] : now) {
      // The set only grows. A setting whose effect has ended must be visited again, so that its
      // gain goes back to 0 and the client hears of it.
      if (effect.first == GlobalSetting) raised_.insert(GlobalSettings(effect.second));
    }
    for (GlobalSettings setting : raised_) {  // also those that have sunk again
      // This has to happen before the value is told, and before the resources below, whose yield
      // and room read these settings.
      settings_.SetGain(setting, Sum(now, GlobalSetting, setting));
      told_.globalSettings.push_back(
          {.type = setting, .value = std::to_string(std::int32_t(settings_[setting]))});
    }
    for (const Server::ResourceDefinition& one : definitions_.resources) {
      // The rate from the map gets its whole sum, while rate and room get only their growth since
      // the start.
      const Server::ResourceOverride changed{
          .type = one.type,
          .resourceRate = one.resourceRate + gain(ResourceRate, one.type),
          .mapResourceRate =
              one.mapResourceRate + std::int32_t(Sum(now, MapResourceRate, one.type)),
          .maxAmount = one.maxAmount + gain(MaxResourceAmount, one.type)};
      told_.resources.push_back(changed);
      const bool isLimited = one.type == Resources::Reign;  // though it doesn't grow
      // The client is told of every defined resource, but the stock only of those that tick and of
      // Reign.
      if (!one.tick && !isLimited) continue;
      double yield = 1, room = 1;
      for (const Bonuses& bonus : kBonuses) {
        if (bonus.type != one.type) continue;
        yield += settings_[bonus.yield] / 100;
        room += settings_[bonus.room] / 100;
      }
      // The research bonus raises only the first rate, while map and alliance are added as they
      // are: 100 at 1.25 with 30 and 5 makes 160.
      stock_.SetProduction(
          one.type,
          std::int64_t(changed.resourceRate * yield) + changed.mapResourceRate + ShareOf(one.type),
          std::int64_t(changed.maxAmount * room));
    }
  }

  PacketServer& game_;
  Stock& stock_;
  const Holdings& holdings_;
  const Land& land_;
  GameSettings& settings_;
  const Boosts& boosts_;
  const Server::Player& me_;
  const std::vector<Server::Alliance>& alliances_;
  const Server::UpdateGameDefinitions definitions_;
  // Members are initialised in the order of their declaration, and Effects reads those above, so
  // this one has to stay below them.
  const Sums first_;
  Sums last_;
  std::set<GlobalSettings> raised_;  // by any of them
  std::string lastAlliance_;
  Server::GameDefinitionsOverrides told_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  // The bare address is kept for later calls, so it has to be that of the shared Harvest and not
  // of a local one.
  world.initialState.push_back(std::bind_front(&Harvest::TellAll, &world.Shared<Harvest>()));
});

}  // namespace
