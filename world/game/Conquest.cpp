/*
 * Fights for places on the map, both when the player's squad arrives somewhere and when raiders
 * reach his land. Attack and Defend first ask IsTurnedAway, which ends the matter where the
 * defender is protected. Otherwise they choose the two sides and hand over to Fight, which makes
 * and tells the report, takes off hit points, and calls Take once the place has fallen. The
 * lasting results are in the shared cards, stock, land and players.
 */
#include "world/game/Conquest.h"

#include <algorithm>

#include "enums/BaseSubTypes.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/LootEventTypes.h"
#include "enums/MapActivityAlertTypes.h"
#include "enums/ReportTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/Tasks.h"

namespace {

bool HasAttackerWon(const Server::BattleLog& battle) {
  const Server::BattleLogReport& report = *battle.report->battleLogReport;
  return report.victorId == report.attackerPlayerId;
}

// The first base decides what a tile is, and a tile without bases counts as bare land.
Entities KindOf(const Server::TileData& tile) {
  return tile.bases.empty() ? Entities::None : tile.bases.front().baseType;
}

/// It has hit points beside those of its land, which never recover.
bool HasOwnHealth(Entities kind) { return kind == Entities::Ruin || Garrisons::AreItsHealth(kind); }

/// It can be taken wherever it lies.
bool IsWild(Entities kind) { return HasOwnHealth(kind) || kind == Entities::DarkShrine; }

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

/// Where it is fought, and what for.
void TellPlace(Server::BattleLogReport& battle, const Server::TileData& tile) {
  battle.mapLocation = tile.position;
  battle.mapLocationTerrainType = battle.mapLocationBattleTerrainType = tile.terrainType;
  // This holds for bare land and for buildings without a name in NameOf; a named place replaces it
  // further down.
  battle.battleType = battle.defenderNPC ? BattleTypes::MapTile : BattleTypes::PlayerTile;
  if (tile.bases.empty()) return;
  const Entities kind = KindOf(tile);
  battle.mapLocationEntityType = kind;
  battle.mapLocationEntityLevel = tile.bases.front().baseLevel;
  const char* name = NameOf(kind);
  if (!name) return;
  battle.battleType = BattleTypes(kind);  // they have the same names
  battle.subTitle = Server::OptionallyLocalisedString{.content = name, .inStringTable = true};
}

/// What keeps others from attacking him now.
void TellProtection(Server::BattleLogReport& battle, const Server::Player& defender) {
  battle.defenderProtected = defender.underNewPlayerProtection;
  for (const Server::Entrenchment& one : defender.entrenchments) {
    // Only an entrenchment in its Active phase counts. A Holiday is told as protection and each
    // other type as entrenchment, and IsTurnedAway stops an attack for either.
    if (!one.phase || one.phase->type != EntrenchmentPhaseTypes::Active) continue;
    const bool isShield = one.type == EntrenchmentTypes::Holiday;
    (isShield ? battle.defenderProtected : battle.defenderEntrenched) = true;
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
      vassals_(world.Shared<Vassals>()),
      settings_(world.Shared<GameSettings>()),
      garrisons_(world),
      definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
      defence_(world.Read<Server::BattleLog>("battles/frontier")),
      raiders_(world.Read<Server::BattleSquad>("marching_squad")) {}

std::optional<BattleOutcomeTypes> Conquest::Attack(const Server::Squad& squad) {
  const Server::Coord place = *squad.task->endLocation;
  // A copy from before the fight: Take may clear the tile's bases, and Rout still needs the level
  // of the horde that was there.
  const Server::TileData tile = land_.Look(place);
  const std::string owner = land_.OwnerOf(tile);
  if (IsAllied(owner)) return std::nullopt;
  const Server::BattleLogReport summary{.attackerPlayerId = squad.playerId,
                                        .defenderPlayerId = owner.empty() ? "wild" : owner,
                                        .defenderNPC = owner.empty(),
                                        .attackersPerspective = true};
  if (IsTurnedAway(summary, place)) return BattleOutcomeTypes::Lost;
  // The loot is settled before Rout raises the player's horde level, or the reward for a first
  // defeat would already count as late.
  const Server::BattleLog& battle = Fight({.attacker = cards_.InBattle(squad),
                                           .defender = garrisons_.Of(tile, owner),
                                           .loot = LootOf(tile)},
                                          summary, place);
  // This comes before the check for victory, since a lost battle costs troops and teaches the
  // squad too.
  cards_.ComeOut(squad, AttackersAfter(battle));
  game_.Tell(cards_.Changes());
  if (!HasAttackerWon(battle)) return BattleOutcomeTypes::Lost;
  stock_.Give(battle.loot);
  game_.Tell(stock_.Changes());
  if (!owner.empty()) progress_.Count(Stats::PlayerBattleVictories);
  if (KindOf(tile) == Entities::Horde) Rout(tile.bases.front().baseLevel);
  // Won speaks of the battle alone: the place may still have hit points left, or Take may have
  // declined it.
  return BattleOutcomeTypes::Won;
}

bool Conquest::IsTurnedAway(Server::BattleLogReport summary, const Server::Coord& place) {
  const Server::Player* defender = players_.Find(*summary.defenderPlayerId);
  if (defender) TellProtection(summary, *defender);
  if (!summary.defenderProtected && !summary.defenderEntrenched) return false;
  // The defender is set down as victor and the log is an empty entry with no squads on either
  // side. Fight then gives it a report and news like those of a battle.
  summary.victorId = summary.defenderPlayerId;
  if (summary.attackersPerspective) {
    summary.title = Server::OptionallyLocalisedString{
        .content = "Your squad turned back from a protected player"};
  }
  Fight({.log = Server::BattleLogEntry()}, summary, place);
  return true;
}

void Conquest::Rout(std::int32_t hordeLevel) {
  Server::Player& me = players_.Me();
  // The level only rises: once a horde of level 5 is beaten, another of level 4 or 5 changes
  // nothing and isn't told.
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
    // Loot for a first defeat is left out once the player has beaten a horde of that level or
    // higher. At horde level 4, a level 4 horde lacks it and a level 5 horde has it.
    const bool isLate = one.lootEventType == LootEventTypes::HordeFirstDefeat &&
                        players_.Me().hordeLevel >= base.baseLevel;
    if (one.entityLevel == base.baseLevel && !isLate) loot.push_back(*one.loot->resourceAmount);
  }
  return loot;
}

void Conquest::Defend(const Server::SquadMovement& march) {
  const Server::Coord place = *march.task->endLocation;
  const std::string owner = land_.OwnerOf(land_.Look(place));
  const Server::BattleLogReport summary{
      .attackerPlayerId = march.playerId,
      .defenderPlayerId = owner,
      .title = Server::OptionallyLocalisedString{.content = "Enemies have reached your land"}};
  if (IsTurnedAway(summary, place)) return;
  // Where no squad stands guard, the defenders from the frontier battle's data fight instead. They
  // aren't the player's cards, so nothing has to come out of the battle for them.
  const Server::Squad* guard = GuardOf(place);
  const Server::BattleLog& battle =
      Fight({.attacker = raiders_, .defender = guard ? cards_.InBattle(*guard) : defence_.defender},
            summary, place);
  if (!guard) return;
  cards_.ComeOut(*guard, DefendersAfter(battle));
  game_.Tell(cards_.Changes());
}

const Server::Squad* Conquest::GuardOf(const Server::Coord& place) const {
  const auto stands = [&](const Server::Squad& squad) {
    // A Reinforce task whose time has run out means that the squad has arrived and stands there.
    // With any other task it counts as away, even if its location matches.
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

Conquest::Health Conquest::HealthOf(const Server::TileData& tile) const {
  const Entities kind = KindOf(tile);
  // Such places keep their hit points in the base and not in the field. They count as walls only
  // where they aren't the health of the garrison itself.
  if (HasOwnHealth(kind)) {
    const Server::BaseTileData& base = tile.bases.front();
    return {base.baseHitPoints, base.maxBaseHitPoints, !Garrisons::AreItsHealth(kind)};
  }
  // Bare land and a dark shrine have nothing to break down while they belong to nobody; once
  // owned, they have the hit points of the field.
  const bool isFree = kind == Entities::None || IsWild(kind);
  if (isFree && land_.OwnerOf(tile).empty()) return {};
  return {tile.fieldHP, land_.WholeHP(tile), true};
}

/// With the first attack it is known what lives in a nest.
void Conquest::Damage(const Server::Coord& place, std::int32_t hitPoints) {
  Server::TileData& tile = land_.At(place);
  if (!HasOwnHealth(KindOf(tile))) return land_.Damage(place, hitPoints);
  Server::BaseTileData& base = tile.bases.front();
  base.baseHitPoints -= hitPoints;
  if (base.baseType != Entities::RaidBoss) return;
  base.baseSubType = std::ranges::find(definitions_.baseSubTypes, BaseSubTypes::RaidBossExposed,
                                       &Server::BaseSubTypes::uniqueId)
                         ->value;
}

float Conquest::CatapultsNear(const Server::Coord& place) const {
  const double range = settings_[GlobalSettings::CatapultBaseTileRange];
  const auto helps = [&](const auto& entry) {
    const Server::TileData& tile = entry.second;
    const Server::Coord& at = *tile.position;
    // Taking the larger of the two distances makes the range a square: with a range of 5, a
    // catapult 5 tiles across and 3 down helps, and one 6 tiles across doesn't.
    return KindOf(tile) == Entities::Catapult && land_.OwnerOf(tile) == players_.Me().playerId &&
           std::max(std::abs(at.x - place.x), std::abs(at.y - place.y)) <= range;
  };
  // The bonus is in percent: two catapults with a damage of 100 and a bonus of 50 give 2 * 100 *
  // 1.5 = 300.
  return float(double(std::ranges::count_if(land_.Tiles(), helps)) *
               settings_[GlobalSettings::CatapultBaseSiegeDamage] *
               (1 + settings_[GlobalSettings::CatapultSiegeBonus] / 100));
}

const Server::BattleLog& Conquest::Fight(Server::BattleLog battle, Server::BattleLogReport summary,
                                         const Server::Coord& place) {
  const std::string id = battles_.NewId("conquest");
  summary.battleLogId = battle.id = id;
  // Read before the battle, so that the report shows the place and its hit points as they were at
  // the start.
  const Server::TileData tile = land_.Look(place);
  TellPlace(summary, tile);
  const Health health = HealthOf(tile);
  summary.battleObjectiveTotalHP = health.whole;
  summary.battleObjectiveRemainingHP = health.now;
  if (health.isWalls) battle.stat = {{Stats::InitialSiege, float(health.now)}};
  summary.battleNumber = summary.numBattlesThatHappened = 1;
  const bool isMine = summary.attackerPlayerId == players_.Me().playerId;
  // These two mirror conditions that Take checks, so the report can say why a victory may not
  // bring the land. Raiders are held to neither.
  summary.linkedLand = !isMine || IsWithinReach(place);
  summary.attackerReignInsufficient = isMine && KindOf(tile) == Entities::None && LacksReign();
  battle.report = Server::Report{.reportId = id,
                                 .type = ReportTypes::BattleLog,
                                 .timeStamp = LocalWorld::Now(),
                                 .battleLogReport = summary};
  // The battle is moved away here, so what follows reads the result from battles_ by its id.
  // Catapults help only where the player attacks.
  const Server::Report& report =
      battles_.Fight(std::move(battle), isMine ? CatapultsNear(place) : 0);
  game_.Tell(battles_.News(report));
  const Server::BattleLogReport& result = *report.battleLogReport;
  // Damage has to come before Take, which clears the bases that may hold the hit points. A lost
  // attack does damage too, but the place falls only to a victory that leaves no hit points.
  if (health.whole > 0) Damage(place, result.battleObjectiveDamageReceived);
  const bool hasFallen = HasAttackerWon(battles_.At(id)) && result.battleObjectiveRemainingHP == 0;
  if (hasFallen) Take(place, *summary.attackerPlayerId);
  land_.Tell({place});
  return battles_.At(id);
}

void Conquest::Take(const Server::Coord& place, const std::string& playerId) {
  using enum MapActivityAlertTypes;
  const Server::TileData tile = land_.Look(place);
  const Entities kind = KindOf(tile);
  const std::string owner = land_.OwnerOf(tile);
  const bool isMine = playerId == players_.Me().playerId;
  if (isMine && !IsWild(kind) && !IsWithinReach(place)) return;
  // A building that belongs to a player doesn't change hands. If it is a city and the player
  // attacked, its owner may become his vassal instead. Owned land without a building goes on to be
  // given away below.
  if (!owner.empty() && kind != Entities::None) {
    const bool isNewVassal = isMine && kind == Entities::City && vassals_.Take(owner);
    if (isNewVassal) game_.Tell(Server::MapActivityAlert{.location = place, .type = Vassaled});
    return;
  }
  const bool lacksReign = isMine && LacksReign();
  // Without enough reign, bare land stays as it was, while a wild place still loses its base but
  // goes to nobody.
  if (lacksReign && kind == Entities::None) return;
  Server::TileData& taken = land_.At(place);
  taken.bases.clear();
  if (lacksReign) return;
  land_.Give(taken, playerId);
  if (isMine) progress_.Count(Stats::TilesCaptured);
  // The kind was read before the bases were cleared, so it still tells bare land from a place that
  // held something.
  game_.Tell(Server::MapActivityAlert{.location = place,
                                      .type = kind == Entities::None ? Captured : Conquered});
}

// Room that just equals the cost is enough for one more tile.
bool Conquest::LacksReign() const { return stock_.RoomFor(Resources::Reign) < Land::kReignCost; }

bool Conquest::IsAllied(const std::string& playerId) {
  const Server::Player &me = players_.Me(), *player = players_.Find(playerId);
  // The empty alliance has to be ruled out, or two players without one would pass as allies. An id
  // that belongs to no player is not allied.
  return player && (playerId == me.playerId ||
                    (!me.allianceId.empty() && player->allianceId == me.allianceId));
}

bool Conquest::IsWithinReach(const Server::Coord& place) {
  const auto isOnHisSide = [&](const std::string& ownerId) {
    // Land of the player himself, of an ally or of one of his vassals will do.
    const Server::Player* owner = players_.Find(ownerId);
    return IsAllied(ownerId) || (owner && owner->subjugator &&
                                 owner->subjugator->subjugatorId == players_.Me().playerId);
  };
  // The square covers the place itself and its eight neighbours, so touching at a corner is
  // enough.
  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      if (isOnHisSide(land_.OwnerOf(land_.Look({place.x + dx, place.y + dy})))) return true;
    }
  }
  return false;
}
