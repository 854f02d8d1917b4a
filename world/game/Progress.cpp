/*
 * Keeps a tally of what the player has done and derives his power from it. A timer drives the work
 * once a second: upgrades are counted from the levels of his holdings, then power is worked out
 * from those counts, and only then are the watchers called, so they see fresh numbers. Of and
 * Target turn a prerequisite into the number reached and the number needed, which are there to be
 * compared.
 */
#include "world/game/Progress.h"

#include <algorithm>

#include "enums/EntityCategories.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "protocol/Definitions.h"
#include "world/game/Cards.h"
#include "world/game/Holdings.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

Progress::Progress(LocalWorld& world)
    : world_(world), firstPower_(world.Shared<Players>().Me().power) {
  for (const auto& kind : world.Read<Server::UpdateGameDefinitions>("definitions").entities) {
    // Skills that come with a monster are nobody's work, nor is what an alliance has researched.
    if (kind.category == EntityCategories::City) {
      upgradeDeeds_[kind.type] = Stats::CityUpgradesCompleted;
    } else if (kind.category == EntityCategories::ResearchTree) {
      upgradeDeeds_[kind.type] = Stats::ResearchCompleted;
    }
  }
  CountUpgrades();
  // The first count takes unseen holdings as risen from level 0. It is needed to fill levels_ with
  // a starting point, but the deeds it produces must go.
  deeds_.clear();  // of what was there already
  Watch();
}

void Progress::Watch() {
  world_.game.After(std::chrono::seconds(1), [this] {
    Watch();  // also if one of them fails
    CountUpgrades();
    CountPower();
    for (const auto& watcher : watchers) watcher();
  });
}

void Progress::CountUpgrades() {
  for (const Server::Entity& entity : world_.Shared<Holdings>().all) {
    std::int32_t& known = levels_[entity.id];
    // A rise from level 3 to 5 counts as two deeds, and a new holding counts with its full level.
    // A fall counts as nothing, but the lower level is remembered, so climbing back counts again.
    const int gained = entity.level - std::exchange(known, entity.level);
    const auto deed = upgradeDeeds_.find(entity.type);
    if (deed != upgradeDeeds_.end()) deeds_[deed->second] += std::max(gained, 0);
  }
}

void Progress::CountPower() {
  Server::Player& me = world_.Shared<Players>().Me();
  // Worked out from the starting power each time, so a repeated run adds nothing: three levels
  // gained make it 60 higher.
  const std::int32_t power =
      firstPower_ + PowerBy(Stats::CityUpgradesCompleted) + PowerBy(Stats::ResearchCompleted);
  if (std::exchange(me.power, power) == power) return;
  world_.game.Tell(Server::UpdatePlayerData{.players = {me}});
  Stock& stock = world_.Shared<Stock>();  // which says so again at each login
  stock.Give({{.type = Resources::Power, .amount = power - stock.AmountOf(Resources::Power)}});
  world_.game.Tell(stock.Changes());
}

int Progress::PowerBy(Stats upgrades) const {
  constexpr int kPowerOfLevel = 20;
  return kPowerOfLevel * TimesDone(upgrades);
}

int Progress::TimesDone(Stats deed) const {
  const auto found = deeds_.find(deed);
  return found == deeds_.end() ? 0 : found->second;
}

int Progress::Target(const Server::Prerequisite& needed) {
  // At least 1, so that a requirement without a number isn't met by a progress of 0.
  return std::max({needed.count, needed.level, 1});
}

int Progress::Of(const Server::Prerequisite& needed) const {
  using enum PrerequisiteTypes;
  const Server::Player& me = world_.Shared<Players>().Me();
  int best = 0;
  switch (needed.prerequisiteType) {
    case EntityLevel:  // of the highest one
      for (const Server::Entity& entity : world_.Shared<Holdings>().all) {
        if (entity.type == needed.entityType) best = std::max(best, entity.level);
      }
      return best;
    case EntityRemoval:
      return std::ranges::count(world_.Shared<Holdings>().all, needed.entityType,
                                &Server::Entity::type) == 0;
    case TotalMonsterCount:
      return world_.Shared<Cards>().CountMonsters();
    case CommanderLevel:
      return world_.Shared<Cards>().Find(needed.commanderId) != nullptr;
    case AllianceMembership:
      return !me.allianceId.empty();
    case PlayerRenamed:
      return me.hasChosenName;
    case PlayerStats:
      return TimesDone(needed.statType);
    default:
      return 0;
  }
}
