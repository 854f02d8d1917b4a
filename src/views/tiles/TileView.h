#pragma once

#include "definitions/EffectDefinitions.h"
#include "engine/world/SortingLayer.h"
#include "model/map/Tile.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

class Base;
class TileContainer;

/// All that widgets show of one tile of the world map: what it is and gives, whose it is, what is
/// going on there, and what the player may do with it. It goes on with the map's record of the tile
/// as soon as that tells something else.
class TileView : public NetworkItemView<ItemView<Ref<::Tile>>> {
 public:
  Bindable<Vector2> Location;
  Bindable<float> Distance;    // from the player's city, unless GetDistanceFromBase said otherwise
  Bindable<int> StaminaCost;   // of marching that far
  Bindable<Terrains> Terrain;  // Labels and Images are its
  Bindable<Entities> Building;
  Bindable<int> BuildingVariant, BuildingSubType;  // its level, and its kind
  Bindable<std::string> OwnerId;
  Bindable<TileStates> OccupiedBy;  // how the owner stands to the player
  Bindable<bool> IsProtected, IsBeingReleased, IsDemolishingBuilding, IsLargeBuilding;

  // When things end, and whether they are going on at all.
  Bindable<DateTime> BuildingTimeEnd, TeleportTimeEnd, ProtectionTimeEnd, CaptureTimeEnd,
      DespawnTimeEnd, ReleaseTimeEnd;
  Bindable<bool> BuildingTimerValid, TeleportTimerValid, ProtectionTimerValid, CaptureTimerValid,
      DespawnTimerValid, ReleaseTimerValid;
  Bindable<bool> CanSeeCaptureTimer;

  Bindable<std::vector<EffectDefinition>> Effects;  // of the terrain, with what the base changes
  Bindable<std::vector<ResourceAmount>> Loot;       // of the terrain
  Bindable<int> LandLevel, ReignCost;

  Bindable<int> DegradationLevel;
  Bindable<DateTime> DegradationTimeEnd;  // when that changes next
  Bindable<bool> DegradationTimerActive;
  Bindable<std::string> DegradationStatus, DegradationResourceLevel;

  Bindable<int> FieldHP, TotalFieldHP;
  Bindable<bool> ShowHPBar;
  Bindable<int> ReinforcementCount, IncomingReinforcementCount, IncomingFriendlyAttackCount,
      IncomingEnemyAttackCount;

  Bindable<int> AttackMinAllianceLevel;
  Bindable<bool> CanTeleportTo;
  Bindable<bool> ShowScouting;               // the player's own frontier base
  Bindable<bool> AdjacentToLinkableLand;     // beside land of the player's side
  Bindable<bool> ViableMonumentBuildTarget;  // his alliance may build its monument here
  Bindable<bool> BuildButtonVisible, CancelBuildButtonVisible, ReleaseLandButtonVisible,
      CancelReleasingLandButtonVisible, DemolishButtonVisible, CancelDemolishButtonVisible;
  /// The sprites no longer match the tile.
  Bindable<bool> IsDirty;

  // For the scene.
  Handle<Transform> tileVisualAnchor;  // the tile is built below it, if spawnTile is set
  bool spawnTile = false;
  bool alwaysReinstantiate = false;  // also when nothing has changed
  bool includeTileParticles = false;
  std::optional<int> tileObjectLayer;  // for what is built
  std::optional<SortingLayer> tileRendererLayer;
  bool refreshAdjacency = false;
  bool predictHPRegeneration = false;
  float HPRegenerationTickRate = 1;  // seconds

  void Refresh() override;
  void GetDistanceFromBase(const Ref<Base>& base);
  void RefreshHpBar();
  void EnableHPBar(bool enable) { hpBarActive_ = enable; }  // from the next refresh on
  void CheckMonumentBuildValidity();
  void ViewReportsAtLocation();
  void InstantiateTile();
  void CleanTile();

  /// Bases by which the land gives more or less.
  static bool BaseTypeAffectsTileResources(Entities type);
  static std::vector<ResourceAmount> GetLootForTerrainType(Terrains terrain);

 protected:
  void OnItemChanged() override { cell_.reset(); }
  void OnLateUpdate() override;

 private:
  void ShowTimers(const ::Tile& tile);
  void ShowSquads(const ::Tile& tile);
  void ShowDegradation(const ::Tile& tile);
  void ShowTerrain(const ::Tile& tile);
  void ShowHitPoints(const ::Tile& tile);
  void RefreshButtonVisibility();

  std::optional<IntVector2> cell_;  // of the item: the map uses its records for other places later
  std::optional<::Tile> shown_;
  bool hpBarActive_ = true;
  float sinceRegeneration_ = 0;
};
