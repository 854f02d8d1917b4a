#pragma once

#include <string>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"
#include "engine/values/Ref.h"
#include "model/StateFacts.h"
#include "net/NetworkItem.h"
#include "protocol/Squads.h"

class EntityDefinition;
class Tile;
struct ArkLevelDefinition;
struct ArkStateDefinition;
enum class ArkStates : std::int32_t;
enum class Entities : std::int32_t;
enum class MonsterTypes : std::int32_t;
enum class Privacy : std::int32_t;
enum class TileStates : std::int32_t;
namespace Server {
struct Base;
struct BaseTileData;
}  // namespace Server

/// A base on the world map. BaseState keeps one record for each of the player's own, from the city
/// to the arks; views make others for what stands on a tile, or could be built.
class Base : public NetworkItem {
 public:
  explicit Base(const Server::Base& record);
  /// A kind of base that does not exist yet.
  explicit Base(const Ref<EntityDefinition>& definition);
  /// What a tile tells of its base; empty land without one.
  Base(const Server::BaseTileData* tileBase, Vector2 location);
  explicit Base(const Tile& tile);
  ~Base();

  void LoadFromDefinition(const Server::Base& record);
  Server::Base ToServerData() const;

  Ref<EntityDefinition> Definition;  // while it is being built, of what it will be
  std::string ServerId;
  std::string PlayerId;  // the owner
  Vector2 Location;      // its cell
  Entities Type;
  Entities scaffoldingType;  // what is being built; None for a finished base
  std::vector<std::string> OwnedSquadIds;
  std::int32_t MaximumAllowableSquads = 0;
  std::int32_t UpgradeLevel = 0;
  std::int32_t SubType = 0;                      // one of GameDefinitions::BaseSubTypeValues
  std::int32_t Hitpoints = 0, MaxHitpoints = 0;  // at LastHitpointUpdate; -1 is unknown
  std::int32_t FieldHPBoost = 0;
  OptionalRecord<Server::Task> Task;  // an ark's journey
  std::string EntityId;               // the entity that stands for it in the city
  std::int32_t InitialBuildTimeSeconds = 0;
  DateTime LastHitpointUpdate;
  DateTime UnroutedTime;  // from when a docked ark waits for its next deployment
  Privacy PrivacyType{};
  MonsterTypes RaceRestriction{};
  bool HasDebrisTowerBeenCaptured = false;
  std::string name;      // of an ark; others are called by their kind
  ArkStates arkState{};  // 0 where it is not set

  bool IsSameThing(const Base& other) const {
    return ServerId == other.ServerId && Type == other.Type;
  }
  /// How the owner stands to the player.
  TileStates Relationship() const;
  bool IsArk() const;
  bool IsCity() const;
  bool IsDebrisTower() const;
  bool IsDarkShrine() const;
  /// Landed where it is not set.
  ArkStates ArkState() const;
  /// Where an ark on its way is by now.
  Vector2 LiveLocation() const;
  Vector2 StartLocation() const;
  Vector2 EndLocation() const;

  // Those that speak of arks are false for all other bases.
  bool IsMoving() const;
  bool IsWorking() const;
  bool IsAwayFromCity() const;
  bool CanCancel() const;
  bool ValidToUpgrade() const;
  bool CanHoldSquads() const { return CanHoldSquads(Type); }
  bool CanTransferSquads() const;
  bool IsAllied() const;
  bool IsPlayerMapBase() const;
  bool IsUpgrading() const;
  bool CanDeploy() const;

  static bool CanHoldSquads(Entities type);
  static bool IsVirtualObjective(Entities type);
  static bool IsNonTowerObjective(Entities type) { return IsVirtualObjective(type); }
  static bool CanShowUnlinkedLandBorder(Entities type) { return IsVirtualObjective(type); }
  static bool IsTowerObjective(Entities type);
  static bool CanAlliesSeeCaptureTimers(Entities type) { return IsTowerObjective(type); }
  static bool ShowObjectiveNamePlates(Entities type);
  static bool ShowObjectiveLevel(Entities type);
  static bool ShowLandOwnerNamePlates(Entities type);
  static bool IsPlayerBuildableBase(Entities type);
  static bool IsValidForEntrenchment(Entities type);
  static bool CanShowRangeIndicator(Entities type);
  static bool CanShowSubjugationEffect(Entities type);
  static bool IsValidToBuildMonumentOver(Entities type);
  static bool IsValidArkDestination(Entities type);
  static bool ShouldShowResourceEffects(Entities type);
  /// It shows hit points of its own, not those of the field.
  static bool UseBaseHitPoints(Entities type, int subType);

  int GetMaxTroops() const;
  int GetMaxHitpoints() const;
  float GetHitpointRecoveryPerHour() const;
  /// By now; below 0 where they are not known.
  float GetEstimatedHitpoints() const;
  float GetArkSpeed() const;
  /// When a docked ark may leave again; the earliest moment for all that need not wait.
  DateTime RedeployTime() const;

  /// Of all its squads.
  StateFacts::Troops GetTroops() const;
  /// There is room for one squad in place of the other.
  bool CanFitSquad(const std::string& newSquadId, const std::string& removedSquadId) const;
  /// Counted from 1 among the player's arks; 0 for what is none of them.
  int GetArkIndex(int& count) const;
  std::string GetName(bool includeArkState) const;

  /// What it costs to have the ark home at once; nothing unless it returns.
  ResourceAmount QuickReturnCost() const;
  /// Asks the player whether the ark shall be home at once.
  void QuickReturn(Callback<void()> onRequest = {});
  /// By the entities that stand for the bases in the city; not all have one.
  int CompareTo(const Base* other) const;

 private:
  void SetBuildTime();
  Ref<ArkLevelDefinition> LevelDefinition() const;
  Ref<ArkStateDefinition> StateDefinition() const;
};
