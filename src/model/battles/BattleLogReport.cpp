/*
 * Completes the server's record of a battle and draws conclusions from it, such as whose side the
 * player is on and whether land changed hands. The constructor settles the place first, then
 * replaces kinds that were left out by named ones, and last names a defender who is no player.
 * That name depends on the battle type, so this order must stay.
 */
#include "model/battles/BattleLogReport.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/SkillDefinitions.h"
#include "enums/BattleLogColourTypes.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/HeroAvatars.h"
#include "enums/HeroStates.h"
#include "enums/LabelTypes.h"
#include "enums/Terrains.h"
#include "model/alliance/AllianceData.h"
#include "model/player/PlayerState.h"
#include "texts/OptionallyLocalisedString.h"

namespace {

Server::BattleLogReport BattleOf(const Server::Report& record) {
  return record.battleLogReport ? *record.battleLogReport : Server::BattleLogReport();
}

template <class Enum>
void NameMissing(Enum& value, Enum name) {
  // A value of 0 means that the server left the field out.
  if (value == Enum()) value = name;
}

Vector2 PointOf(const Server::Coord& place) { return {float(place.x), float(place.y)}; }

std::string TextOf(const OptionalRecord<Server::OptionallyLocalisedString>& record) {
  return record ? OptionallyLocalisedString(*record).ToString() : "";
}

/// What fights where no player does.
std::string NameOf(BattleTypes type) {
  const Ref<BattleTypeDefinition> definition = GameDefinitions::BattleTypeDefinitions[type];
  return definition ? definitions::GetString(definition->Labels, LabelTypes::Name) : "";
}

}  // namespace

// The base classes are filled before the members, so battleType and cityEntity can be read here. A
// monsters' nest without a city entity doesn't count as one in the city, and is on the map if it
// has a location.
BattleLogReport::BattleLogReport(const Server::Report& record, bool isDialog)
    : Report(record),
      Server::BattleLogReport(BattleOf(record)),
      IsDialog(isDialog),
      IsFromCity(battleType == BattleTypes::MonsterNest && cityEntity != Entities()),
      IsFromArena(battleType == BattleTypes::Arena),
      CityEntity(IsFromCity ? cityEntity : Entities()),
      Title(TextOf(title)),
      SubTitle(TextOf(subTitle)) {
  IsFromMap = mapLocation && !IsFromCity && !IsFromArena;
  if (IsFromMap) {
    MapLocation = PointOf(*mapLocation);
    // Without a start of its own the march begins where it ends.
    MapStartLocation = mapStartLocation ? PointOf(*mapStartLocation) : MapLocation;
  }
  NameMissing(battleType, BattleTypes::MapTile);
  NameMissing(mapLocationTerrainType, Terrains::None);
  NameMissing(mapLocationBattleTerrainType, Terrains::None);
  NameMissing(mapLocationEntityType, Entities::None);
  NameMissing(attackerHeroAvatarType, HeroAvatars::Default);
  NameMissing(defenderHeroAvatarType, HeroAvatars::Default);
  NameMissing(attackerHeroStateType, HeroStates::Free);
  NameMissing(defenderHeroStateType, HeroStates::Free);
  NameMissing(titleColourType, BattleLogColourTypes::Standard);
  NameMissing(subTitleColourType, BattleLogColourTypes::Standard);
  // With type 0 and no name, for example, the type has become MapTile above, and the defender gets
  // the name of that type. A name that the server sent for an NPC is replaced too.
  if (defenderNPC || defenderName.empty()) defenderName = NameOf(battleType);
}

bool BattleLogReport::IsAttackerFriend() const {
  const Ref<Player>& me = PlayerState::me;
  if (!me || attackerPlayerId == me->PlayerId) return true;
  if (defenderPlayerId == me->PlayerId) return false;
  // The player only watches: the attackers are enemies just where the defender is in his alliance.
  return !AllianceData::IsAllianceMember(me->Alliance(), defenderPlayerId.value_or(""));
}

std::string BattleLogReport::GetDefenderName() const {
  const Ref<TerrainDefinition> land = GameDefinitions::Terrains[mapLocationTerrainType];
  const bool isPlain = battleType == BattleTypes::MapTile || battleType == BattleTypes::EmptyTile;
  // The constructor has put the name of the battle type into defenderName. For the two plain types
  // the land's name goes before it; for others the land steps in only where that name is empty.
  const bool isLand = defenderNPC && IsFromMap && land && (isPlain || defenderName.empty());
  return isLand ? definitions::GetString(land->Labels, LabelTypes::Name) : defenderName;
}

bool BattleLogReport::CanViewBattle() const {
  return IsVictorious() || !overwhelmingDefeat || !attackersPerspective;
}

bool BattleLogReport::IsSiegable() const {
  using enum BattleTypes;
  switch (battleType) {
    case PlayerTile:
      return !defenderAllied;
    case Horde:
    case DebrisBoss:
    case RaidBoss:
    case MapTile:
    case EmptyTile:
    case MonsterNest:
    case Arena:
    case Guardian:
    case DarkShrine:
      return false;
    // Types that aren't listed above count as siegable, and so will new ones.
    default:
      return true;
  }
}

bool BattleLogReport::TookLand() const {
  const bool isLand = IsFromMap && mapLocationEntityType == Entities::None;
  // Battle 2 of 3 isn't the last, battle 3 of 3 is.
  const bool isLast = battleNumber >= numBattlesThatHappened;  // else others still defend it
  return isLand && isLast && AttackerWon() && battleObjectiveRemainingHP == 0 && linkedLand &&
         !defenderAllied && !attackerReignInsufficient && !nonTraversableLand;
}
