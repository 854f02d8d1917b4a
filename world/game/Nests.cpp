// Monster nests in the city: whoever is sent there fights at once.
#include "enums/BattleTypes.h"
#include "enums/ReportTypes.h"
#include "protocol/Squads.h"
#include "world/game/Battles.h"
#include "world/game/Cards.h"
#include "world/game/SquadRoster.h"

namespace {

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto battles = std::make_shared<int>(0);
  world.game.On<Server::BattleMonsterNestSquad>(
      [&world, battles](auto& client, const auto& request) {
        const Server::Squad& squad = world.Shared<SquadRoster>().At(request.squadId);
        const std::string id = "nest" + std::to_string(++*battles);
        const Server::BattleLogReport summary{.battleLogId = id,
                                              .attackerPlayerId = squad.playerId,
                                              .defenderPlayerId = "wild",
                                              .battleNumber = 1,
                                              .numBattlesThatHappened = 1,
                                              .defenderNPC = true,
                                              .battleType = BattleTypes::MonsterNest,
                                              .attackersPerspective = true};
        const Server::Report& report = world.Shared<Battles>().Fight(
            {.id = id,
             .attacker = world.Shared<Cards>().InBattle(squad),
             .defender = world.Read<Server::BattleLog>("battles/nest").defender,
             .report = Server::Report{.reportId = id,
                                      .type = ReportTypes::BattleLog,
                                      .timeStamp = LocalWorld::Now(),
                                      .battleLogReport = summary}});
        client.Push(Server::UpdatePlayerReports{
            .reports = {report}, .newCount = 1, .totalCount = 1, .type = ReportTypes::BattleLog});
      });
});

}  // namespace
