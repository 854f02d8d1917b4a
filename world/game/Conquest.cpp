#include "world/game/Conquest.h"

#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/MapActivityAlertTypes.h"
#include "enums/ReportTypes.h"
#include "enums/Stats.h"

static bool HasAttackerWon(const Server::BattleLog& battle) {
  const Server::BattleLogReport& report = *battle.report->battleLogReport;
  return report.victorId == report.attackerPlayerId;
}

Conquest::Conquest(LocalWorld& world)
    : game_(world.game),
      land_(world.Shared<Land>()),
      cards_(world.Shared<Cards>()),
      players_(world.Shared<Players>()),
      battles_(world.Shared<Battles>()),
      progress_(world.Shared<Progress>()),
      wild_(world.Read<Server::BattleLog>("battles/forest")),
      defence_(world.Read<Server::BattleLog>("battles/frontier")),
      raiders_(world.Read<Server::BattleSquad>("marching_squad")) {}

BattleOutcomeTypes Conquest::Attack(const Server::Squad& squad) {
  const Server::Coord place = *squad.task->endLocation;
  const std::string owner = land_.OwnerOf(land_.Look(place));
  const Server::BattleLogReport summary{.attackerPlayerId = squad.playerId,
                                        .defenderPlayerId = owner.empty() ? "wild" : owner,
                                        .defenderNPC = owner.empty(),
                                        .attackersPerspective = true};
  const Server::BattleLog& battle =
      Fight({.attacker = cards_.InBattle(squad), .defender = wild_.defender}, summary, place);
  cards_.Bury(squad, AttackersAfter(battle));
  game_.Tell(cards_.Changes());
  if (!HasAttackerWon(battle)) return BattleOutcomeTypes::Lost;
  if (!owner.empty()) progress_.Count(Stats::PlayerBattleVictories);
  return BattleOutcomeTypes::Won;
}

void Conquest::Defend(const Server::SquadMovement& march) {
  const Server::Coord place = *march.task->endLocation;
  const std::string owner = land_.OwnerOf(land_.Look(place));
  Fight({.attacker = raiders_, .defender = defence_.defender},
        {.attackerPlayerId = march.playerId,
         .defenderPlayerId = owner,
         .title = Server::OptionallyLocalisedString{.content = "Your land was attacked"}},
        place);
}

const Server::BattleLog& Conquest::Fight(Server::BattleLog battle, Server::BattleLogReport summary,
                                         const Server::Coord& place) {
  const std::string id = battles_.NewId("conquest");
  summary.battleLogId = battle.id = id;
  summary.mapLocation = place;
  summary.mapLocationTerrainType = land_.Look(place).terrainType;
  summary.battleType = BattleTypes::MapTile;
  summary.battleNumber = summary.numBattlesThatHappened = 1;
  battle.report = Server::Report{.reportId = id,
                                 .type = ReportTypes::BattleLog,
                                 .timeStamp = LocalWorld::Now(),
                                 .battleLogReport = summary};
  const Server::Report& report = battles_.Fight(std::move(battle));
  game_.Tell(battles_.News(report));
  if (HasAttackerWon(battles_.At(id))) Take(place, summary.attackerPlayerId.value());
  return battles_.At(id);
}

void Conquest::Take(const Server::Coord& place, const std::string& playerId) {
  constexpr std::int32_t kWhole = 1000;  // hit points of land
  const bool isPlainLand = land_.Look(place).bases.empty();
  if (isPlainLand && playerId == players_.Me().playerId && !IsWithinReach(place)) return;
  Server::TileData& tile = land_.At(place);
  const bool isHeld = !land_.OwnerOf(tile).empty() && !tile.bases.empty();
  const bool hadObjective = !isHeld && !tile.bases.empty();
  if (isHeld) {
    tile.fieldHP /= 2;
    return land_.Tell({place});
  }
  tile.bases.clear();
  tile.fieldHP = kWhole;
  land_.Give(tile, playerId);
  land_.Tell({place});
  game_.Tell(Server::MapActivityAlert{
      .location = place,
      .type = hadObjective ? MapActivityAlertTypes::Conquered : MapActivityAlertTypes::Captured});
}

bool Conquest::IsWithinReach(const Server::Coord& place) {
  const Server::Player& me = players_.Me();
  const auto isOnHisSide = [&](const std::string& ownerId) {
    const Server::Player* owner = players_.Find(ownerId);
    if (!owner) return false;
    const bool isAlly = !me.allianceId.empty() && owner->allianceId == me.allianceId;
    return isAlly || ownerId == me.playerId ||
           (owner->subjugator && owner->subjugator->subjugatorId == me.playerId);
  };
  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      if (isOnHisSide(land_.OwnerOf(land_.Look({place.x + dx, place.y + dy})))) return true;
    }
  }
  return false;
}
