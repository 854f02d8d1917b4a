// Monster nests in the city: whoever is sent there fights at once, and clears it by a victory.
#include <algorithm>

#include "enums/BattleTypes.h"
#include "enums/ReportTypes.h"
#include "protocol/Squads.h"
#include "world/game/Battles.h"
#include "world/game/Cards.h"
#include "world/game/Holdings.h"
#include "world/game/SquadRoster.h"

namespace {

// Answers an attack on a monster nest within the one request. The handler looks up the squad, has
// Battles fight it against a defender from the world's data, and sends the report and the cards as
// they come out. After a victory Clear takes the nest out of the shared holdings and tells the
// game. NestAt goes by the first tile of an entity and gives end() when none matches, which
// callers must check before use.
auto NestAt(std::vector<Server::Entity>& all, CityTiles tile) {
  return std::ranges::find_if(all, [&](const Server::Entity& one) {
    return !one.location.empty() && one.location.front() == tile;
  });
}

void Clear(LocalWorld& world, CityTiles tile) {
  std::vector<Server::Entity>& all = world.Shared<Holdings>().all;
  const auto nest = NestAt(all, tile);
  // A victory on a tile without an entity has nothing to clear.
  if (nest == all.end()) return;
  // Copied before the erase, which makes the iterator invalid; the copy goes out with level 0.
  Server::Entity cleared = *nest;
  cleared.level = 0;
  all.erase(nest);
  world.game.Tell(Server::UpdateEntityState{.entities = {cleared}});
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  world.game.On<Server::BattleMonsterNestSquad>([&world](auto& client, const auto& request) {
    const Server::Squad& squad = world.Shared<SquadRoster>().At(request.squadId);
    const std::string id = world.Shared<Battles>().NewId("nest");
    std::vector<Server::Entity>& all = world.Shared<Holdings>().all;
    const auto nest = NestAt(all, request.monsterNestCityTile);
    Server::BattleLogReport summary{.battleLogId = id,
                                    .attackerPlayerId = squad.playerId,
                                    .defenderPlayerId = "wild",
                                    .battleNumber = 1,
                                    .numBattlesThatHappened = 1,
                                    .defenderNPC = true,
                                    .battleType = BattleTypes::MonsterNest,
                                    .attackersPerspective = true};
    // The fight goes on without a nest at the tile, but the summary then names no entity.
    if (nest != all.end()) summary.cityEntity = nest->type;
    summary.title = Server::OptionallyLocalisedString{.content = "Your squad was at the nest"};
    const Server::Report& report = world.Shared<Battles>().Fight(
        {.id = id,
         .attacker = world.Shared<Cards>().InBattle(squad),
         .defender = world.Read<Server::BattleLog>("battles/nest").defender,
         .report = Server::Report{.reportId = id,
                                  .type = ReportTypes::BattleLog,
                                  .timeStamp = LocalWorld::Now(),
                                  .battleLogReport = summary}});
    client.Push(world.Shared<Battles>().News(report));
    world.Shared<Cards>().ComeOut(squad, AttackersAfter(world.Shared<Battles>().At(id)));
    world.Shared<Cards>().Push(client);
    // The summary above sets no victor, so it is read from the report that Fight returned.
    if (report.battleLogReport->victorId == squad.playerId) {
      Clear(world, request.monsterNestCityTile);
    }
  });
});

}  // namespace
