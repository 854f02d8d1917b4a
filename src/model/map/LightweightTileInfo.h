#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "model/map/Grid.h"
#include "model/map/Tile.h"
#include "net/AckHandler.h"
#include "protocol/Packet.h"

class Player;
enum class MonsterTypes : std::int32_t;
namespace Server {
struct UpdateBaseStates;
}

/// What a panel about a tile is about.
enum class TileInfoType { Land, Building, Objective, VirtualObjective, Ark };

/// Tells a panel's widgets all about one tile of the map, and stays up to date while it is enabled.
/// Views of the tile, of its base and of the owner show `Tile`, `Base` and `Player`.
class LightweightTileInfo : public Component {
 public:
  /// A request of the panel is on its way.
  Bindable<bool> NetworkBusy;
  Bindable<Ref<::Tile>> Tile;      // a copy of the map's, and a new one at every change
  Bindable<Ref<::Player>> Player;  // the owner of the base, else of the land
  Bindable<Ref<::Base>> Base;
  Bindable<MonsterTypes> RaceRestriction;
  Bindable<bool> Allied, CorrectHordeLevelAchieved, Attackable, Reinforcable;
  Bindable<bool> ShowReignCost, ShowProtection;
  /// -1 until the server has told the tile's details.
  Bindable<int> ActiveHitPointValue{-1}, ActiveTotalHitPointValue{-1};
  Bindable<bool> ReceivedDetailedHP;

  // What follows from these is for code alone.
  TileInfoType CurrentTileInfoType{};
  bool OwnCitySubbed = false, AlliedMonument = false, LocalHeldDarkShrine = false;
  bool Traversable = false, IsFTUELand = false;
  bool IsOnOwnSide = false;   // the player's squads could reinforce it
  bool UseNaturalHP = false;  // the base has hit points of its own

  static TileInfoType GetTileInfoType(Entities buildingType);

  virtual void RefreshTileView(const Ref<::Tile>& tile);
  void RequestDetailedTileInfo();
  /// NetworkBusy until it is answered.
  void SendServerRequest(Packet message, const AckHandler& answered);

 protected:
  void OnEnable() override;
  void OnDisable() override;

  virtual void Refresh(const Ref<::Tile>& tile);
  virtual void SetUpDetailedBinders();
  virtual void RefreshHP();
  /// The server has told them lately, before the panel showed the tile.
  void DetailsAreKnown();

 private:
  void SetUpTileAndBase(const Ref<::Tile>& tile);
  void OnTileChangedBasic(const Grid::Region& region);
  void OnTileChangedDetailed(const Grid::Region& region);
  void OnBaseUpdated(const Server::UpdateBaseStates& update);
  bool IsShownIn(const Grid::Region& region) const;
  void ShowAnew();
  Task KeepHPUpToDate();

  TaskHandle refreshHP_;
  bool receivedDetailedInfo_ = false;
};
