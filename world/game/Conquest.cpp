#include "world/game/Conquest.h"

#include <algorithm>

#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/LootEventTypes.h"
#include "enums/MapActivityAlertTypes.h"
#include "enums/ReportTypes.h"
#include "enums/Stats.h"
#include "enums/Tasks.h"

namespace {

bool HasAttackerWon(const Server::BattleLog& battle) {
  const Server::BattleLogReport& report = *battle.report->battleLogReport;
  return report.victorId == report.attackerPlayerId;
}

/// The text that names what belongs to nobody; null for land.
const char* NameOf(Entities place) {
  switch (place) {
    case Entities::Ruin:
      return "BASE_RUIN";
    case Entities::Horde:
      return "BASE_HORDE";
    case Entities::RaidBoss:
      return "BASE_RAID_BOSS";
    case Entities::Tower:
      return "BASE_TOWER";
    case Entities::DarkShrine:
      return "BASE_DARK_SHRINE";
    default:
      return nullptr;
  }
}

}  // namespace

Conquest::Conquest(LocalWorld& world)
    : game_(world.game),
      land_(world.Shared<Land>()),
      cards_(world.Shared<Cards>()),
      stock_(world.Shared<Stock>()),
      players_(world.Shared<Players>()),
      battles_(world.Shared<Battles>()),
      progress_(world.Shared<Progress>()),
      roster_(world.Shared<SquadRoster>()),
      definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
      wild_(world.Read<Server::BattleLog>("battles/forest")),
      defence_(world.Read<Server::BattleLog>("battles/frontier")),
      raiders_(world.Read<Server::BattleSquad>("marching_squad")) {}

std::optional<BattleOutcomeTypes> Conquest::Attack(const Server::Squad& squad) {
  const Server::Coord place = *squad.task->endLocation;
  const Server::TileData tile = land_.Look(place);
  const std::string owner = land_.OwnerOf(tile);
  if (IsAllied(owner)) return std::nullopt;
  const Server::BattleLogReport summary{.attackerPlayerId = squad.playerId,
                                        .defenderPlayerId = owner.empty() ? "wild" : owner,
                                        .defenderNPC = owner.empty(),
                                        .attackersPerspective = true};
  const Server::BattleLog& battle =
      Fight({.attacker = cards_.InBattle(squad), .defender = wild_.defender, .loot = LootOf(tile)},
            summary, place);
  cards_.ComeOut(squad, AttackersAfter(battle));
  game_.Tell(cards_.Changes());
  if (!HasAttackerWon(battle)) return BattleOutcomeTypes::Lost;
  stock_.Give(battle.loot);
  game_.Tell(stock_.Changes());
  if (!owner.empty()) progress_.Count(Stats::PlayerBattleVictories);
  const bool wasHorde = !tile.bases.empty() && tile.bases.front().baseType == Entities::Horde;
  if (wasHorde) Rout(tile.bases.front().baseLevel);
  return BattleOutcomeTypes::Won;
}

void Conquest::Rout(std::int32_t hordeLevel) {
  Server::Player& me = players_.Me();
  if (me.hordeLevel >= hordeLevel) return;
  me.hordeLevel = hordeLevel;
  game_.Tell(Server::UpdatePlayerData{.players = {me}});
}

Stock::Amounts Conquest::LootOf(const Server::TileData& tile) {
  Stock::Amounts loot;
  if (!land_.OwnerOf(tile).empty() || tile.bases.empty()) return loot;
  const Server::BaseTileData& base = tile.bases.front();
  const auto kind =
      std::ranges::find(definitions_.entities, base.baseType, &Server::EntityDefinition::type);
  if (kind == definitions_.entities.end()) return loot;
  for (const Server::EntityLoot& one : kind->loot) {
    const bool isLate = one.lootEventType == LootEventTypes::HordeFirstDefeat &&
                        players_.Me().hordeLevel >= base.baseLevel;
    if (one.entityLevel == base.baseLevel && !isLate) loot.push_back(*one.loot->resourceAmount);
  }
  return loot;
}

void Conquest::Defend(const Server::SquadMovement& march) {
  const Server::Coord place = *march.task->endLocation;
  const std::string owner = land_.OwnerOf(land_.Look(place));
  const Server::Squad* guard = GuardOf(place);
  const Server::BattleLog& battle =
      Fight({.attacker = raiders_, .defender = guard ? cards_.InBattle(*guard) : defence_.defender},
            {.attackerPlayerId = march.playerId,
             .defenderPlayerId = owner,
             .title = Server::OptionallyLocalisedString{.content = "Your land was attacked"}},
            place);
  if (!guard) return;
  cards_.ComeOut(*guard, DefendersAfter(battle));
  game_.Tell(cards_.Changes());
}

const Server::Squad* Conquest::GuardOf(const Server::Coord& place) const {
  const auto stands = [&](const Server::Squad& squad) {
    const bool isOnItsWay = squad.task && (squad.task->type != Tasks::Reinforce ||
                                           squad.task->endTime > LocalWorld::Now());
    return !squad.isSpecialArenaSquad && !isOnItsWay && squad.location->x == float(place.x) &&
           squad.location->y == float(place.y) &&
           std::ranges::any_of(squad.cards, [this](const Server::SquadSlot& slot) {
             return cards_.At(slot.inventoryId).statTroopCount > 0;
           });
  };
  const auto found = std::ranges::find_if(roster_.all, stands);
  return found == roster_.all.end() ? nullptr : &*found;
}

const Server::BattleLog& Conquest::Fight(Server::BattleLog battle, Server::BattleLogReport summary,
                                         const Server::Coord& place) {
  const std::string id = battles_.NewId("conquest");
  summary.battleLogId = battle.id = id;
  const Server::TileData tile = land_.Look(place);
  summary.mapLocation = place;
  summary.mapLocationTerrainType = summary.mapLocationBattleTerrainType = tile.terrainType;
  summary.battleType = summary.defenderNPC ? BattleTypes::MapTile : BattleTypes::PlayerTile;
  if (!tile.bases.empty()) {
    const Entities kind = tile.bases.front().baseType;
    summary.mapLocationEntityType = kind;
    summary.mapLocationEntityLevel = tile.bases.front().baseLevel;
    if (const char* name = NameOf(kind)) {
      summary.battleType = BattleTypes(kind);  // they have the same names
      summary.subTitle = Server::OptionallyLocalisedString{.content = name, .inStringTable = true};
    }
  }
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

bool Conquest::IsAllied(const std::string& playerId) {
  const Server::Player &me = players_.Me(), *player = players_.Find(playerId);
  return player && (playerId == me.playerId ||
                    (!me.allianceId.empty() && player->allianceId == me.allianceId));
}

bool Conquest::IsWithinReach(const Server::Coord& place) {
  const auto isOnHisSide = [&](const std::string& ownerId) {
    const Server::Player* owner = players_.Find(ownerId);
    return IsAllied(ownerId) || (owner && owner->subjugator &&
                                 owner->subjugator->subjugatorId == players_.Me().playerId);
  };
  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      if (isOnHisSide(land_.OwnerOf(land_.Look({place.x + dx, place.y + dy})))) return true;
    }
  }
  return false;
}
