// What the client decides about a tile by itself.
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Strings.h"
#include "enums/TileStates.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/Subjugator.h"
#include "model/bases/Base.h"
#include "model/bases/MonumentState.h"
#include "model/map/MapData.h"
#include "model/map/MapFacts.h"
#include "model/map/TileContainer.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"

namespace {

bool IsTraversable(Terrains terrain) {
  // A terrain without a definition can't be crossed.
  const Ref<TerrainDefinition>& definition = GameDefinitions::Terrains[terrain];
  return definition && definition->traversable;
}

bool Subjugates(const Ref<Subjugator>& subjugator, const Player& player,
                const Ref<AllianceData>& alliance) {
  // A conqueror can be a player or a whole alliance, so both are compared.
  return subjugator->Equals(player) || (alliance && subjugator->Equals(*alliance));
}

bool IsSame(const Ref<Subjugator>& a, const Ref<Subjugator>& b) {
  // Two that are missing count as the same; one that is missing never equals one that is there.
  return a && b ? a->Equals(*b) : !a && !b;
}

bool IsInPlayersAlliance(std::string_view playerId) {
  // Reads the local player without a test, so the caller has to make sure that there is one.
  return AllianceData::IsAllianceMember(PlayerState::me->AllianceId, playerId);
}

/// Of the player's alliance; 0 without one.
int MonumentLevel() {
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  return monument ? monument->Level : 0;
}

bool HasSubType(const Tile& tile, BaseSubTypes subType) {
  return tile.BuildingSubType == GameDefinitions::BaseSubTypeValues[subType];
}

/// Of what belongs to the player or his allies.
bool MayAttackOwnSide(const Tile& tile) {
  switch (tile.BuildingType) {
    case Entities::None:
    case Entities::Scaffold:
    case Entities::Tower:
      return false;
    case Entities::City: {
      // Takes an owner who has a conqueror himself; one who isn't known rules the city out.
      const Ref<Player> owner = PlayerState::GetPlayer(tile.PlayerId, false);
      return owner && owner->Subjugator && !tile.IsProtected;
    }
    case Entities::Monument:
      return HasSubType(tile, BaseSubTypes::MonumentGuardianFullHP);
    case Entities::DebrisTower:
      return HasSubType(tile, BaseSubTypes::DebrisTowerGuardian);
    default:
      return !Base::IsPlayerBuildableBase(tile.BuildingType);
  }
}

/// Another alliance's monument.
Tile::Hurdle FindMonumentsHurdle(int level) {
  const int least =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::MinimumAttackableMonumentLevel);
  // The level has to reach both the set minimum and that of the own monument. With a minimum of 3
  // and an own level of 5, a monument of level 4 is no target. With an own level of 2 it gets past
  // this line, but the answer is MonumentLevel, since the own one is still below 3.
  if (level < std::max(least, MonumentLevel())) return Tile::Hurdle::NoTarget;
  const bool hasGrown = MonumentState::Instance->Monument && MonumentLevel() >= least;
  return hasGrown ? Tile::Hurdle::None : Tile::Hurdle::MonumentLevel;
}

/// Whether land of that owner can be linked with the player's.
bool IsLinkable(const std::string& ownerId) {
  const Player& me = *PlayerState::me;
  if (ownerId.empty()) return false;
  if (ownerId == me.PlayerId) return true;
  // Has to stand after the test for own land and before those for allies and vassals: a conquered
  // player links with nothing but his own.
  if (me.Subjugator) return false;
  const Ref<AllianceData> alliance = me.Alliance();
  if (alliance && alliance->GetMember(ownerId)) return true;
  const Ref<Player> owner = PlayerState::GetPlayer(ownerId, false);
  // In an alliance its vassals are searched instead of the player's own. An entry can stand for a
  // player or for an alliance; the latter is compared with the owner's alliance, which takes an
  // owner who is known.
  return std::ranges::any_of(
      alliance ? alliance->Vassals : me.Vassals, [&](const Ref<Vassal>& vassal) {
        return vassal->Id == ownerId ||
               (owner && !vassal->IsPlayer && vassal->Id == owner->AllianceId);
      });
}

}  // namespace

// The first match decides, in the order of self, ally, the local player's conqueror, fellow vassal
// and vassal; Enemy is what remains. An owner of whom there is no record gives Empty, just as no
// owner does.
TileStates Tile::CalculateTileRelationshipToLocal(std::string_view otherPlayerId) {
  const Ref<Player>& me = PlayerState::me;
  if (otherPlayerId.empty() || !me) return TileStates::Empty;
  if (me->PlayerId == otherPlayerId) return TileStates::Mine;
  const Ref<Player> other = PlayerState::GetPlayer(otherPlayerId, false);
  if (!other) return TileStates::Empty;

  const Ref<Subjugator>&mine = me->Subjugator, &others = other->Subjugator;
  const Ref<AllianceData> alliance = me->Alliance(), othersAlliance = other->Alliance();
  const bool areAllies =
      alliance && alliance == othersAlliance && alliance->GetMember(otherPlayerId);
  if (areAllies) {
    // Allies match if they have the same conqueror or both have none. If only the other has one,
    // or they have different ones, it is AlliedPlayerNoMatch; if only the local player has one,
    // FreeAllyWhenVassal.
    if (IsSame(mine, others)) return TileStates::AlliedPlayerMatch;
    return others ? TileStates::AlliedPlayerNoMatch : TileStates::FreeAllyWhenVassal;
  }
  if (mine) {
    if (Subjugates(mine, *other, othersAlliance)) return TileStates::MyConqueror;
    if (IsSame(mine, others)) return TileStates::EnemyPlayerMyConqueror;
  }
  // Reached only where the two conquerors differ or the local player has none.
  if (others) {
    return Subjugates(others, *me, alliance) ? TileStates::MyVassal
                                             : TileStates::OtherConquerorsVassal;
  }
  return TileStates::Enemy;
}

bool Tile::DetermineIfCapturable() const {
  using enum TileStates;
  // Passes whatever the terrain and the neighbours are.
  if (OccupiedBy == Mine || OccupiedBy == AlliedPlayerMatch) return true;
  if (!IsTraversable(Terrain) || !ParentContainer) return false;
  // What stands on an enemy's large building is read from its central tile. A monument rules the
  // capture out, and so does a centre that isn't known.
  if (IsLargeBuilding && OccupiedBy == Enemy) {
    const IntVector2 centre = IntVector2::FromVector2(LargeBuildingCenter);
    const Ref<Tile> shown = MapFacts::GetTile(centre.x, centre.y);
    if (!shown || shown->BuildingType == Entities::Monument) return false;
  }
  // Contact across a corner is enough. Land of the player's vassals counts as a foothold here,
  // although it doesn't pass the first test above.
  auto isHeld = [](const Tile* tile) {
    return tile && (tile->OccupiedBy == Mine || tile->OccupiedBy == AlliedPlayerMatch ||
                    tile->OccupiedBy == MyVassal);
  };
  return std::ranges::any_of(ParentContainer->GetAdjacentTiles(X, Y, true), isHeld);
}

bool Tile::TouchesLinkableLand() const {
  if (!PlayerState::me) return false;
  const IntVector2 centre =
      IsLargeBuilding ? IntVector2::FromVector2(LargeBuildingCenter) : IntVector2{X, Y};
  // Only the ring at exactly this distance is searched: the 8 cells around a single tile, or the
  // 16 that enclose the 3 by 3 cells about a large building's centre. With radius 2 the offset (1,
  // 2) counts, as its larger part is 2, while (1, 1) is skipped.
  const int radius = IsLargeBuilding ? 2 : 1;
  for (int dx = -radius; dx <= radius; ++dx) {
    for (int dy = -radius; dy <= radius; ++dy) {
      if (std::max(std::abs(dx), std::abs(dy)) < radius) continue;
      const IntVector2 cell{centre.x + dx, centre.y + dy};
      const Ref<Tile>& near = MapData::MainTileContainer().GetTile(cell.x, cell.y);
      if (near && IsLinkable(near->PlayerId)) return true;
      if (!near && Grid::NearestCell(cell.x, cell.y) == cell) {  // not beyond the map's edge
        VNOutput::LogError(
            "Error when attempting to calculate adjacency rules for local player against this "
            "tile. Neighbour data was not found.");
      }
    }
  }
  return false;
}

// The first hurdle that applies is the answer, and later tests lean on earlier ones: both the
// alliance and the horde level are read from the local player, whose presence is settled at the
// start.
Tile::Hurdle Tile::FindHurdle() const {
  using enum Hurdle;
  const Ref<Player>& me = PlayerState::me;
  if (!me || !IsTraversable(Terrain) || OccupiedBy == TileStates::MyConqueror) return NoTarget;
  const bool needsBase = BuildingType == Entities::Horde || BuildingType == Entities::Monument;
  const Ref<Base> base = needsBase ? FindTileBase() : nullptr;
  // From here on a monument has its base, so its level can be read below without a test. For other
  // buildings than hordes and monuments the base stays null, which the horde test accepts.
  if (needsBase && !base) return NoTarget;
  if (PlayerId == me->PlayerId || IsInPlayersAlliance(PlayerId)) {
    if (!MayAttackOwnSide(*this)) return NoTarget;
  } else if (BuildingType == Entities::Monument) {
    const Hurdle hurdle = FindMonumentsHurdle(base->UpgradeLevel);
    // None is not yet the final answer for a monument: the player's own protection can still stand
    // in the way.
    if (hurdle != None) return hurdle;
  }
  if (!CorrectHordeLevelAchieved(base)) return HordeLevel;
  return PlayerState::WhatKeepsSquadsHome() == Strings::NONE ? None : OwnProtection;
}

// Asks nothing of the neighbours, unlike DetermineIfCapturable: it is only about the cell itself
// and whose it is.
bool Tile::IsLandToTake() const {
  if (BuildingType != Entities::None || IsLargeBuilding || !IsTraversable(Terrain)) return false;
  if (IsProtected) return false;
  return OccupiedBy != TileStates::Mine && OccupiedBy != TileStates::MyConqueror &&
         !alliedToLocalPlayer();
}

bool Tile::CorrectHordeLevelAchieved(const Ref<Base>& base) const {
  if (BuildingType != Entities::Horde) return true;
  // Levels open one after the other: with level 4 completed, a horde of level 5 passes and one of
  // level 6 doesn't.
  return base && PlayerState::me->HordeLevelCompleted >= base->UpgradeLevel - 1;
}

bool Tile::alliedToLocalPlayer() const {
  const Ref<AllianceData> alliance = PlayerState::me ? PlayerState::me->Alliance() : nullptr;
  if (!alliance) return false;
  // Either is enough: the owner of the tile or the player whom its base names.
  return alliance->GetMember(PlayerId) || (TileBase && alliance->GetMember(TileBase->playerId));
}

Tile::HitPoints Tile::GenerateFieldHP() const {
  // Without a base the boost goes in as -1, which the calculation takes for none.
  return GenerateFieldHP(FieldHP, LastFieldHPUpdate, BuildingType, BuildingLevel,
                         TileBase ? TileBase->fieldHPBoost : -1);
}

Tile::HitPoints Tile::GenerateFieldHP(int fieldHP, DateTime lastFieldHPUpdate,
                                      Entities buildingType, int buildingLevel, int fieldHPBoost) {
  HitPoints hitPoints;
  hitPoints.total = GameDefinitions::GlobalSettingAsInt(GlobalSettings::InitialFieldHP);
  if (fieldHPBoost != -1) hitPoints.total += fieldHPBoost;
  // A negative count gets no recovery; only the total is filled in.
  if (fieldHP < 0) return hitPoints;

  float perHour = GameDefinitions::GlobalSettingAsFloat(GlobalSettings::FieldHPRecoveryPerHour);
  const Ref<EntityDefinition>& building = GameDefinitions::Entities[buildingType];
  // A building's own rate replaces the general one only if it is above zero, and it grows with the
  // level: 0.1 with a multiplier of 0.5 at level 2 gives 0.1 * (2 * 0.5 + 1) = 0.2.
  if (buildingType != Entities::None && building && building->fieldHPRecoveryPerHour > 0) {
    perHour = building->fieldHPRecoveryPerHour *
              (float(buildingLevel) * building->fieldHPRecoveryLevelMultiplier + 1);
  }
  // A clock that was set back takes none away.
  const TimeSpan elapsed = std::max(TimeSpan(), ServerTime::CurrentTime() - lastFieldHPUpdate);
  // The rate is a share of the total. With 0.2 and a total of 1000 that is 200 an hour, so 30
  // minutes give 1800000 * (200 / 3600000) = 100.
  const float gainPerHour = perHour * float(hitPoints.total);
  const auto gained =
      ToInt<std::int64_t>(elapsed.TotalMilliseconds() * (double(gainPerHour) / 3600000));
  // The sum stays in 64 bits until it is clamped, since a long absence can give more than an int
  // holds. The inner max keeps the upper bound from falling below 0, which std::clamp doesn't
  // allow.
  hitPoints.now = int(std::clamp<std::int64_t>(fieldHP + gained, 0, std::max(0, hitPoints.total)));
  return hitPoints;
}

bool Tile::AreTilesDifferent(Tile& old, Tile& current) {
  // More than a comparison: a mark on either tile makes the answer true once and is cleared on
  // both, so the next call looks at the contents again.
  if (old.ForceRefresh || current.ForceRefresh) {
    old.ForceRefresh = current.ForceRefresh = false;
    return true;
  }
  // A change in a field that isn't listed, such as Busy, makes no difference by itself. What is
  // newly drawn from a tile has to be added here.
  auto shown = [](const Tile& t) {
    return std::tie(t.Terrain, t.BuildingType, t.DegradationLevel, t.IsProtected, t.OccupiedBy,
                    t.IsBeingReleased, t.PlayerId, t.BuildingLevel, t.BuildingSubType,
                    t.AlternateVersion, t.TeleportingTo, t.TeleportingFrom, t.IsDemolishingBuilding,
                    t.BuildingTimeEnd, t.FieldHP, t.CaptureTimeEnd, t.CanTeleportTo);
  };
  if (shown(old) != shown(current) || bool(old.TileBase) != bool(current.TileBase)) return true;
  // Past the line above both tiles have a base or neither has, so one test covers both.
  if (!old.TileBase) return false;
  auto base = [](const Tile& t) {
    const Server::BaseTileData& b = *t.TileBase;
    return std::tie(b.baseHitPoints, b.maxBaseHitPoints, b.baseType, b.playerId);
  };
  return base(old) != base(current);
}
