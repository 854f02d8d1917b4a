/*
 * Turns what the server sends about a cell into the fields of a record. Refresh takes full tile
 * data, and RefreshPacked a single number with position, terrain, owner and teleport flag;
 * RefreshDetailedTileInfo adds details such as squads and timers. The first two check their
 * indexes before they write, then derive the picture from the terrain and the standing towards the
 * player from the owner. Owners are indexes into the region's playerIdTable, counted from 1, so a
 * tile can only be read together with its region.
 */
#include "model/map/Tile.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/Random.h"
#include "enums/Entities.h"
#include "enums/Privacy.h"
#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/bases/BaseState.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"

namespace {

/// One of the pictures that the terrain has, always the same for a cell.
int PictureOf(Terrains terrain, int x, int y) {
  const Ref<TerrainDefinition>& definition = GameDefinitions::Terrains[terrain];
  return definition ? MapData::CoordToRandom(x, y, definition->variants) : 0;
}

/// A packed tile: a number whose digits have the ranges that Grid holds.
struct PackedTile {
  // Each digit is found by dividing by its place value and taking the remainder by its range. If
  // coordRange and coordMult were both 100, 4207 would give x 7 and y 42. The teleport flag is the
  // top digit, so a comparison is enough. Unsigned arithmetic keeps large values from turning
  // negative.
  explicit PackedTile(std::uint32_t packed)
      : x(int(packed % unsigned(Grid::coordRange))),
        y(int(packed / unsigned(Grid::coordMult) % unsigned(Grid::coordRange))),
        terrain(packed / unsigned(Grid::terrainIndexMult) % unsigned(Grid::terrainIndexRange)),
        player(packed / unsigned(Grid::playerIndexMult) % unsigned(Grid::playerIndexRange)),
        canTeleportTo(packed >= unsigned(Grid::teleportFlagMult)) {}

  int x, y;
  std::size_t terrain;
  std::size_t player;  // counted from 1; 0 for nobody
  bool canTeleportTo;
};

// Also true for nobody, which is an index below 1. With three ids in the table, 3 passes and 4
// does not.
bool HasOwner(std::int32_t index, const Server::MapDataRegion& region) {
  return index < 1 || std::size_t(index) <= region.playerIdTable.size();
}

// 0 also while the player's state is not there, or while he has no capture task for this base.
std::int64_t CaptureEnd(const Ref<const Server::BaseTileData>& base) {
  if (!base || !PlayerState::me) return 0;
  const Server::BaseCaptureTask* task =
      PlayerState::me->GetBaseCaptureTask(base->baseId.value_or(""));
  return task ? task->endTime : 0;
}

}  // namespace

// These enums are only declared in the header, so their members get their first values here.
TileFields::TileFields()
    : Terrain(Terrains::None),
      BuildingType(Entities::None),
      OccupiedBy(TileStates::Empty),
      FieldHP(Grid::fieldHPUnknown) {}
TileFields::TileFields(const TileFields&) = default;
TileFields& TileFields::operator=(const TileFields&) = default;
TileFields::~TileFields() = default;

Tile::Tile() : Tile(ServerTime::CurrentTime()) {}

Tile::Tile(DateTime lastFieldHPUpdate) { LastFieldHPUpdate = lastFieldHPUpdate; }

Tile::Tile(int x, int y, TileContainer* container) : Tile() {
  X = x;
  Y = y;
  Location = IntVector2{x, y};
  ParentContainer = container;
  Height = Random::Range(0.0f, 2.0f);
  TerrainSubType = PictureOf(Terrain, X, Y);
  TileBottomSubType = PictureOf(Terrains::Base, X, Y);
}

// Goes through Copy, so the new tile gets its adjustments too; the NetworkItem part starts afresh.
Tile::Tile(const Tile& from) : NetworkItem(), TileFields() { Copy(from); }

Tile::~Tile() = default;

std::int32_t Tile::FieldHPBoost() const { return TileBase ? TileBase->fieldHPBoost : 0; }

std::int32_t Tile::LandLevel() const {
  const Ref<TerrainDefinition>& definition = GameDefinitions::Terrains[Terrain];
  return definition ? definition->level : 0;
}

std::string Tile::GetPlayerIdFromTileData(const Server::TileData& tile,
                                          const Server::MapDataRegion& region) {
  if (tile.playerIdIndex < 1 || !HasOwner(tile.playerIdIndex, region)) return {};
  return region.playerIdTable[std::size_t(tile.playerIdIndex - 1)];
}

bool Tile::Refresh(const Server::TileData& tile, const Server::MapDataRegion& region) {
  // Checked before the first write, so refused data leaves the record as it was. Fields that are
  // not set below, such as the squads and ProtectionTimeEnd, keep their last values.
  if (!tile.position || !HasOwner(tile.playerIdIndex, region)) return false;
  X = tile.position->x;
  Y = tile.position->y;
  Location = IntVector2{X, Y};
  Terrain = tile.terrainType;
  TerrainSubType = PictureOf(Terrain, X, Y);
  PlayerId = GetPlayerIdFromTileData(tile, region);
  IsProtected = tile.isProtected;
  ProtectionPrivacyId = tile.protectionPrivacyId;
  IsBeingReleased = tile.isBeingReleased;
  IsDemolishingBuilding = tile.isDemolishingBuilding;
  DegradationLevel = tile.degradationLevel;
  ReleaseTimeEnd = tile.releaseTimerEnd;
  CaptureDate = tile.captureDate;
  SetBase(TileDataExtensions::GetFilteredBase(tile));
  BuildingTimeEnd = tile.buildingTimeEnd;
  TeleportingFrom = tile.teleportingFrom;
  TeleportingTo = tile.teleportingTo;
  TeleportTimeEnd = tile.teleportTimeEnd;
  // Looks up the task by the id of the base, so it must follow SetBase.
  CaptureTimeEnd = CaptureEnd(TileBase);
  ReignCost = 1;
  IsLargeBuilding = tile.isLargeBuilding;
  LargeBuildingCenter = {};
  if (const auto& centre = tile.largeBuildingPosition) {
    LargeBuildingCenter = IntVector2{centre->x, centre->y};
  }
  FieldHP = tile.fieldHP;
  LastFieldHPUpdate = ServerTime::CurrentTime();
  CanTeleportTo = tile.canTeleportTo;
  IsFake = false;
  HasDebrisTowerBeenCaptured = false;
  RefreshOccupationState();
  return true;
}

void Tile::SetBase(const Server::BaseTileData* base) {
  // A copy, since `base` points into the server's message and the tile may outlive that.
  TileBase = base ? New<const Server::BaseTileData>(*base) : nullptr;
  BuildingType = base ? base->baseType : Entities::None;
  BuildingLevel = base ? base->baseLevel : 0;
  BuildingSubType = base ? base->baseSubType : 0;
  AlternateVersion = base && base->alternateVersion;
  DespawnTimeEnd = base ? base->despawnTime : 0;
}

// Digits count from the region's lower corner: with an xMin of 40, an x of 7 is column 47.
IntVector2 Tile::unpackTilePos(std::uint32_t packed, const Server::MapDataRegion& region) {
  const PackedTile tile(packed);
  return {region.xMin + tile.x, region.yMin + tile.y};
}

bool Tile::RefreshPacked(std::uint32_t packed, const Server::MapDataRegion& region) {
  const PackedTile tile(packed);
  // The player counts from 1, so he may equal the table's size; the terrain is a plain index and
  // may not.
  if (tile.terrain >= GameDefinitions::terrainRemap.size() ||
      tile.player > region.playerIdTable.size()) {
    return false;
  }
  const IntVector2 cell{region.xMin + tile.x, region.yMin + tile.y};
  const bool isMarked = ForceRefresh;  // by a neighbour that came before it
  // A packed tile says nothing of bases, timers or squads, so what the record held for this same
  // cell is dropped. The reset clears ForceRefresh as well, hence the mark that is kept around it.
  if (cell == IntVector2{X, Y}) ResetToDefaults();
  ForceRefresh = isMarked;
  X = cell.x;
  Y = cell.y;
  Location = cell;
  Terrain = GameDefinitions::terrainRemap[tile.terrain];
  if (tile.player > 0) {
    PlayerId = region.playerIdTable[tile.player - 1];
  } else {
    PlayerId.clear();
  }
  OccupiedBy = CalculateTileRelationshipToLocal(PlayerId);
  TerrainSubType = PictureOf(Terrain, X, Y);
  TileBottomSubType = PictureOf(Terrains::Base, X, Y);
  LastFieldHPUpdate = ServerTime::CurrentTime();
  FieldHP = Grid::fieldHPUnknown;
  CanTeleportTo = tile.canTeleportTo;
  IsFake = false;
  HasDebrisTowerBeenCaptured = false;
  return true;
}

void Tile::RefreshDetailedTileInfo(const Server::DetailedTileData& details) {
  ReinforcementSquads = details.reinforcements;
  IncomingAttackingSquads = details.incomingAttacks;
  IncomingReinforcingSquads = details.incomingReinforcements;
  ProtectionTimeEnd = details.protectionTimeEnd;
  // Set together with its time, from which GenerateFieldHP reckons the recovery.
  FieldHP = details.fieldHP;
  LastFieldHPUpdate = ServerTime::CurrentTime();
  ReignCost = details.reignCost;
  DegradationTimeEnd = details.degradationTimeEnd;
  IsFake = false;
  HasDebrisTowerBeenCaptured = details.hasDebrisTowerBeenCaptured;
  AttackMinAllianceLevel = details.attackMinAllianceLevel;
  VirtualObjectivePotentialSpawnCount = details.virtualObjectivePotentialSpawnCount;
  LastRuinSpawnRefreshTime = details.lastRuinSpawnRefreshTime;
  LastRaidBossSpawnRefreshTime = details.lastRaidBossSpawnRefreshTime;
}

void Tile::RefreshOccupationState() { OccupiedBy = CalculateTileRelationshipToLocal(PlayerId); }

void Tile::Copy(const Tile& from) {
  static_cast<TileFields&>(*this) = from;
  // The player's own protection does not count as one here, so IsProtected of a copy can differ
  // from its source.
  if (PlayerState::IsMe(ProtectionPrivacyId)) IsProtected = false;
  ForceRefresh = false;
}

void Tile::ResetToDefaults() {
  // Fresh TileFields have no container, so it is carried over the reset.
  TileContainer* container = ParentContainer;
  static_cast<TileFields&>(*this) = TileFields();
  ParentContainer = container;
  LastFieldHPUpdate = ServerTime::CurrentTime();
}

// Sets only place, container, pictures and two flags; the other fields stay as the record has
// them, so it must have been reset.
void Tile::NewItem(int x, int y, TileContainer* container) {
  X = x;
  Y = y;
  Location = IntVector2{x, y};
  ParentContainer = container;
  TerrainSubType = PictureOf(Terrain, X, Y);
  TileBottomSubType = PictureOf(Terrains::Base, X, Y);
  IsFake = true;
  HasDebrisTowerBeenCaptured = false;
}

Ref<Base> Tile::GetDetailedBaseData() const {
  if (!TileBase || !TileBase->baseId || !BaseState::Instance) return {};
  return BaseState::Instance->GetBase(*TileBase->baseId);
}

Ref<Base> Tile::FindTileBase() const {
  if (!TileBase || TileBase->baseId.value_or("").empty()) return {};
  // The player's own record wins. Otherwise one is made on each call, so two results for the same
  // tile are different objects.
  if (Ref<Base> own = GetDetailedBaseData()) return own;
  const auto base = New<Base>(TileBase.get(), Location);
  base->HasDebrisTowerBeenCaptured = HasDebrisTowerBeenCaptured;
  return base;
}

const Server::BaseTileData* TileDataExtensions::GetFilteredBase(const Server::TileData& tile) {
  const Ref<Player>& me = PlayerState::me;
  auto isShown = [&](const Server::BaseTileData& base) {
    switch (base.privacyType) {
      case Privacy::Tharnum:
        return true;
      case Privacy::Player:
        return me && base.privacyId == me->PlayerId;
      case Privacy::Alliance:
        return me && base.privacyId == me->AllianceId;
      default:
        return false;
    }
  };
  // Order decides where several bases may be seen. The result points into `tile` and lasts only as
  // long as its bases.
  auto found = std::find_if(tile.bases.begin(), tile.bases.end(), isShown);
  return found == tile.bases.end() ? nullptr : &*found;
}
