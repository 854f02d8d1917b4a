/*
 * Works out what a panel shows of one tile: its kind, owner and base, how it stands to the player,
 * and its hit points. RefreshTileView is the way in. It fills the fields in a fixed order and
 * starts a task that renews the hit points every second. While enabled, the component listens for
 * changes of the map and of bases, and ShowAnew then sends the map's current record down the same
 * path. Whether the server has told the details is kept twice: receivedDetailedInfo_ changes at
 * once, and ReceivedDetailedHP, which RefreshHP goes by, follows it in the task.
 */
#include "model/map/LightweightTileInfo.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/MonsterTypes.h"
#include "enums/Strings.h"
#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/Subjugator.h"
#include "model/bases/BaseState.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Map.h"

ENUM_MEMBERS(TileInfoType, Land, Building, Objective, VirtualObjective, Ark)
MEMBERS(LightweightTileInfo, NetworkBusy, Tile, Player, Base, RaceRestriction, Allied,
        CorrectHordeLevelAchieved, Attackable, Reinforcable, ShowReignCost, ShowProtection,
        ActiveHitPointValue, ActiveTotalHitPointValue, ReceivedDetailedHP, RequestDetailedTileInfo)

namespace {

/// The map uses its records again for other cells.
Ref<Tile> CopyOf(const Tile& tile) {
  const auto copy = New<Tile>();
  // Assigns only the TileFields part; what Tile adds to that is not taken along.
  static_cast<TileFields&>(*copy) = tile;
  return copy;
}

}  // namespace

void LightweightTileInfo::OnEnable() {
  Listen(MapData::onTilesChanged, &LightweightTileInfo::OnTileChangedBasic);
  Listen(MapData::onTilesChangedDetailed, &LightweightTileInfo::OnTileChangedDetailed);
  Listen(BaseState::_onUpdateBaseStates, &LightweightTileInfo::OnBaseUpdated);
}

void LightweightTileInfo::OnDisable() {
  Tile = nullptr;
  Base = nullptr;
  ReceivedDetailedHP = receivedDetailedInfo_ = false;
  refreshHP_.Stop();
  // An empty handle makes the next RefreshTileView start a new task.
  refreshHP_ = {};
}

// Refresh must come first: it sets Tile, which SetUpDetailedBinders reads, and Allied and
// UseNaturalHP, which RefreshHP needs together with CurrentTileInfoType. A task that is new begins
// with RefreshHP itself, so only a running one needs the extra call.
void LightweightTileInfo::RefreshTileView(const Ref<::Tile>& tile) {
  Refresh(tile);
  SetUpDetailedBinders();
  if (refreshHP_) return RefreshHP();
  refreshHP_ = StartTask(KeepHPUpToDate());
}

void LightweightTileInfo::SetUpTileAndBase(const Ref<::Tile>& tile) {
  const Ref<::Tile>& before = *Tile;
  // Compared before Tile is replaced below. A newer record of the same place keeps the details, so
  // the hit points do not fall back to -1 at every change.
  if (before && before->Location != tile->Location) {
    ReceivedDetailedHP = receivedDetailedInfo_ = false;  // that was told of the other one
  }
  Tile = CopyOf(*tile);
  const Ref<::Base> base = tile->FindTileBase();
  Base = base;
  RaceRestriction = base ? base->RaceRestriction : MonsterTypes();
  // A base with an empty PlayerId counts as having no owner, and the owner of the land is shown
  // instead.
  const bool baseHasOwner = base && !base->PlayerId.empty();
  Player = PlayerState::GetPlayer(baseHasOwner ? base->PlayerId : tile->PlayerId, false);
}

// PlayerState::me must be there, since it is dereferenced without a check; ShowAnew tests it
// beforehand. SetUpTileAndBase goes first because Base is read below.
void LightweightTileInfo::Refresh(const Ref<::Tile>& shown) {
  SetUpTileAndBase(shown);
  const ::Tile& tile = *shown;
  const ::Player& me = *PlayerState::me;
  const Ref<::Base>& base = *Base;
  const Entities type = tile.BuildingType;
  const bool isOwn = tile.PlayerId == me.PlayerId;
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile.Terrain];

  IsFTUELand = tile.Terrain == Terrains::FTUEIntroCity || tile.Terrain == Terrains::FTUEIntroNone;
  Allied = isOwn || AllianceData::IsAllianceMember(me.AllianceId, tile.PlayerId);
  Traversable = terrain && terrain->traversable;
  CorrectHordeLevelAchieved = tile.CorrectHordeLevelAchieved(base);
  OwnCitySubbed = isOwn && type == Entities::City && me.Subjugator;
  AlliedMonument = Allied && type == Entities::Monument;
  LocalHeldDarkShrine = type == Entities::DarkShrine && base && base->PlayerId == me.PlayerId;
  // A player with a Subjugator has only his own tiles on his side. Otherwise those of his alliance
  // and of his vassals count as well. Reinforcable builds on this.
  IsOnOwnSide =
      tile.Valid && (me.Subjugator ? isOwn : Allied || tile.OccupiedBy == TileStates::MyVassal);
  Reinforcable = IsOnOwnSide && PlayerState::WhatKeepsSquadsHome() == Strings::NONE;
  UseNaturalHP = ::Base::UseBaseHitPoints(type, base ? base->SubType : 0);
}

// The kind also decides where RefreshHP takes the hit points from and whether a reign cost or
// protection can be shown. An entity that is not listed is treated as land, with the hit points of
// the field.
TileInfoType LightweightTileInfo::GetTileInfoType(Entities buildingType) {
  switch (buildingType) {
    case Entities::DefenceBase:
    case Entities::FTUEAttackerCity:
    case Entities::Catapult:
    case Entities::FTUEDefenderCity:
    case Entities::ResourceBase:
    case Entities::FrontierBase:
    case Entities::Scaffold:
    case Entities::City:
      return TileInfoType::Building;
    case Entities::Monument:
    case Entities::Tower:
    case Entities::DebrisTower:
      return TileInfoType::Objective;
    case Entities::DarkShrine:
    case Entities::Horde:
    case Entities::Ruin:
    case Entities::RaidBoss:
      return TileInfoType::VirtualObjective;
    case Entities::Ark:
      return TileInfoType::Ark;
    default:
      return TileInfoType::Land;
  }
}

void LightweightTileInfo::SetUpDetailedBinders() {
  const ::Tile& tile = **Tile;
  const bool isMonument = tile.BuildingType == Entities::Monument;
  CurrentTileInfoType = GetTileInfoType(tile.BuildingType);
  const bool isVirtual = CurrentTileInfoType == TileInfoType::VirtualObjective;
  Attackable = tile.IsAttackable();
  ShowProtection = tile.IsProtected && !isVirtual;
  // The player's own tower qualifies, for example, while his city, a monument or a horde does not,
  // whoever holds it.
  ShowReignCost = (Attackable || tile.OccupiedBy == TileStates::Mine) && !isVirtual &&
                  !isMonument && tile.BuildingType != Entities::City;
}

void LightweightTileInfo::RefreshHP() {
  ::Tile::HitPoints hitPoints{.now = -1, .total = -1};
  // Without details both values become -1, which is how hit points of a former tile disappear from
  // the panel.
  if (ReceivedDetailedHP && *Tile) {
    const bool isFieldsOwn =
        CurrentTileInfoType == TileInfoType::Land || CurrentTileInfoType == TileInfoType::Building;
    const bool isGuarded = CurrentTileInfoType == TileInfoType::Objective && UseNaturalHP && Allied;
    const bool isBases = CurrentTileInfoType == TileInfoType::VirtualObjective ||
                         CurrentTileInfoType == TileInfoType::Ark || isGuarded;
    // The base's own numbers count for virtual objectives and arks, and for objectives with
    // natural hit points only while they are allied. If no base is known, the field's numbers
    // serve instead.
    if (isBases && !isFieldsOwn && *Base) {
      hitPoints = {.now = FloorToInt((*Base)->GetEstimatedHitpoints()),
                   .total = (*Base)->GetMaxHitpoints()};
    } else {
      hitPoints = (*Tile)->GenerateFieldHP();
    }
  }
  // The last numbers stay on show until the field's are known again.
  if (ReceivedDetailedHP && hitPoints.now == -1) return;  // asked for again, since the land is new
  ActiveHitPointValue = hitPoints.now;
  ActiveTotalHitPointValue = hitPoints.total;
}

// Runs until OnDisable stops it. Details that arrive through OnTileChangedDetailed set only
// receivedDetailedInfo_, so the flag is copied after the pause, and the next turn is the first to
// show their hit points.
Task LightweightTileInfo::KeepHPUpToDate() {
  for (;;) {
    RefreshHP();
    co_await Seconds(1);
    ReceivedDetailedHP = receivedDetailedInfo_;
  }
}

// False without a tile, so that the handlers may use Tile after this check.
bool LightweightTileInfo::IsShownIn(const Grid::Region& region) const {
  return *Tile && region.Contains((*Tile)->X, (*Tile)->Y);
}

/// With what the map knows now; where that is nothing, the panel stays as it is.
void LightweightTileInfo::ShowAnew() {
  const Ref<::Tile> tile = MapData::MainTileContainer().GetTile((*Tile)->X, (*Tile)->Y);
  if (tile && PlayerState::me) RefreshTileView(tile);
}

void LightweightTileInfo::OnTileChangedBasic(const Grid::Region& region) {
  if (!IsShownIn(region)) return;
  // Copied before ShowAnew replaces the tile. If the map has no record of the cell, the panel
  // keeps its copy, both times agree and no request is sent.
  const DateTime toldAt = (*Tile)->LastFieldHPUpdate;
  ShowAnew();
  const ::Tile& tile = **Tile;
  // A new record of the land comes without the details that the panel had.
  if (!receivedDetailedInfo_ || tile.LastFieldHPUpdate == toldAt) return;
  GameServer4X::Send(Server::RequestDetailedTileInfo{.location = Server::Coord{tile.X, tile.Y}});
}

void LightweightTileInfo::OnTileChangedDetailed(const Grid::Region& region) {
  if (!IsShownIn(region)) return;
  // Survives the ShowAnew below, as the location is the same.
  receivedDetailedInfo_ = true;
  ShowAnew();
}

void LightweightTileInfo::OnBaseUpdated(const Server::UpdateBaseStates& update) {
  if (!*Base) return;
  const bool concernsBase = std::ranges::any_of(
      update.bases, [&](const Server::Base& record) { return record.baseId == (*Base)->ServerId; });
  if (concernsBase) ShowAnew();
}

void LightweightTileInfo::DetailsAreKnown() {
  // Sets both flags, so that RefreshHP shows the numbers now and not after the task's next pause.
  ReceivedDetailedHP = receivedDetailedInfo_ = true;
  RefreshHP();
}

void LightweightTileInfo::RequestDetailedTileInfo() {
  if (!*Tile) return;
  // If the connection is cut, this method runs again and reads Tile anew. It thus asks for the
  // tile shown by then, or for nothing once OnDisable has cleared it.
  SendServerRequest(
      Server::RequestDetailedTileInfo{.location = Server::Coord{(*Tile)->X, (*Tile)->Y}},
      IfCutOff({this, &LightweightTileInfo::RequestDetailedTileInfo}));
}

void LightweightTileInfo::SendServerRequest(Packet message, const AckHandler& answered) {
  NetworkBusy = true;
  GameServer4X::Send(std::move(message),
                     {kNoOwner, [info = Handle(this), answered](int messageId, int status) {
                        if (info) info->NetworkBusy = false;
                        answered(messageId, status);
                      }});
}
