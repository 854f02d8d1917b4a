#pragma once

#include <vector>

#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "model/map/IntVector2.h"
#include "net/NetworkItem.h"

class Base;
class TileContainer;
enum class Entities : std::int32_t;
enum class Terrains : std::int32_t;
enum class TileStates : std::int32_t;
namespace Server {
struct BaseTileData;
struct DetailedTileData;
struct DetailedTileSquad;
struct MapDataRegion;
struct TileData;
}  // namespace Server

/// What is known of a cell.
struct TileFields {
  using Squads = std::vector<Server::DetailedTileSquad>;

  TileFields();
  TileFields(const TileFields&);
  TileFields& operator=(const TileFields&);
  ~TileFields();

  std::int32_t X = 0, Y = 0;
  Vector2 Location;
  float Height = 0;
  std::int32_t TileBottomSubType = 0;  // which picture of the ground
  Terrains Terrain;
  std::int32_t TerrainSubType = 0;  // which picture of the terrain
  Entities BuildingType;            // of the base that the tile shows
  std::int32_t BuildingLevel = 0, BuildingSubType = 0;
  bool AlternateVersion = false;
  std::string PlayerId;  // the owner; empty for nobody
  bool Busy = false;
  bool Valid = false;  // the server has told of the cell
  bool IsBeingReleased = false, IsDemolishingBuilding = false, IsProtected = false;
  std::int64_t ProtectionTimeEnd = 0;
  std::string ProtectionPrivacyId;
  std::int64_t CaptureTimeEnd = 0;  // when the player has captured the base
  std::int64_t DespawnTimeEnd = 0, ReleaseTimeEnd = 0, CaptureDate = 0;
  std::int64_t BuildingTimeEnd = 0, TeleportTimeEnd = 0;
  // Of a tile whose details were asked for.
  Squads ReinforcementSquads, IncomingAttackingSquads, IncomingReinforcingSquads;
  std::int32_t DegradationLevel = 0;
  std::int64_t DegradationTimeEnd = 0;
  TileStates OccupiedBy;  // how the owner stands to the player
  bool TeleportingTo = false, TeleportingFrom = false;
  Ref<const Server::BaseTileData> TileBase;  // the base that the player may see here
  std::int32_t FieldHP;                      // at LastFieldHPUpdate
  DateTime LastFieldHPUpdate;
  std::int32_t ReignCost = 1;
  bool IsLargeBuilding = false;
  Vector2 LargeBuildingCenter;
  bool ForceRefresh = false;   // its view must be built anew
  bool CanTeleportTo = false;  // the player's city may move here
  bool IsFake = true;          // holds a place for what the server will tell
  std::int32_t AttackMinAllianceLevel = 0;
  bool HasDebrisTowerBeenCaptured = false;
  std::int32_t VirtualObjectivePotentialSpawnCount = 0;
  std::int64_t LastRuinSpawnRefreshTime = 0, LastRaidBossSpawnRefreshTime = 0;
  TileContainer* ParentContainer = nullptr;
};

/// One cell of the world map: what the server told of it, and the rules that the client applies to
/// it by itself. Records are used again for other cells once theirs is out of sight, so what a view
/// keeps of one is a copy. Times are the server's, in milliseconds since 1970; 0 is none.
class Tile : public NetworkItem, public TileFields {
 public:
  Tile();
  explicit Tile(DateTime lastFieldHPUpdate);
  /// For a view that shows a cell without the server's data.
  Tile(int x, int y, TileContainer* container);
  Tile(const Tile& from);
  Tile& operator=(const Tile&) = delete;
  ~Tile();

  std::int32_t Index() const { return IntVector2{X, Y}.GetHashCode(); }
  std::int32_t FieldHPBoost() const;
  std::int32_t LandLevel() const;

  // How the server's data gets in. False, and no change, where the data contradicts itself.
  bool Refresh(const Server::TileData& tile, const Server::MapDataRegion& region);
  bool RefreshPacked(std::uint32_t packed, const Server::MapDataRegion& region);
  static IntVector2 unpackTilePos(std::uint32_t packed, const Server::MapDataRegion& region);
  void RefreshDetailedTileInfo(const Server::DetailedTileData& details);
  /// After something has changed in how players stand to each other.
  void RefreshOccupationState();
  /// Takes over what a view needs to notice later changes.
  void Copy(const Tile& from);

  // For the pool and the container.
  void NewItem(int x, int y, TileContainer* container);
  void ResetToDefaults();

  /// Nobody where the index is below 1.
  static std::string GetPlayerIdFromTileData(const Server::TileData& tile,
                                             const Server::MapDataRegion& region);
  /// The player's own base that stands here.
  Ref<Base> GetDetailedBaseData() const;
  /// That, or a record made of what the tile tells of its base; none on a tile without one.
  Ref<Base> FindTileBase() const;

  // The rules.
  static TileStates CalculateTileRelationshipToLocal(std::string_view otherPlayerId);
  bool DetermineIfCapturable() const;
  /// Beside land with which the player could link it.
  bool TouchesLinkableLand() const;
  /// What keeps the player from attacking it. All but NoTarget is up to him.
  enum class Hurdle { None, NoTarget, HordeLevel, MonumentLevel, OwnProtection };
  Hurdle FindHurdle() const;
  bool IsAttackable() const { return FindHurdle() == Hurdle::None; }
  /// Nothing stands there or protects it, and it belongs to nobody on the player's side.
  bool IsLandToTake() const;
  /// Hordes are defeated level by level, and `base` is this one; other tiles ask for nothing.
  bool CorrectHordeLevelAchieved(const Ref<Base>& base) const;
  bool alliedToLocalPlayer() const;

  struct HitPoints {
    std::int32_t now = -1;  // -1 while they are not known
    std::int32_t total = 0;
    bool operator==(const HitPoints&) const = default;
  };
  /// The field's, which have recovered since the server told of them.
  HitPoints GenerateFieldHP() const;
  /// A boost of -1 is none.
  static HitPoints GenerateFieldHP(int fieldHP, DateTime lastFieldHPUpdate, Entities buildingType,
                                   int buildingLevel, int fieldHPBoost);

  /// A view that was built from `old` must be built anew. Takes back ForceRefresh of both.
  static bool AreTilesDifferent(Tile& old, Tile& current);

 private:
  void SetBase(const Server::BaseTileData* base);
};

namespace TileDataExtensions {

/// The first of a tile's bases that the player may see; null without one.
const Server::BaseTileData* GetFilteredBase(const Server::TileData& tile);

}  // namespace TileDataExtensions
