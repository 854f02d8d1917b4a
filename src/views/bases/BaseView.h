#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
#include "model/bases/Base.h"
#include "model/map/Tile.h"
#include "model/squads/Squad.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

enum class LootEventTypes : std::int32_t;
namespace Server {
struct UpdateBaseStates;
struct UpdateInventoryState;
struct UpdateSquadStates;
}  // namespace Server

/// Shows a base, the player's own or any other, and lets him rename his arks. It follows one of his
/// through the server's pushes.
class BaseView : public NetworkItemView<ItemView<Ref<Base>>> {
 public:
  /// Hit points that recover are counted every second.
  bool ShouldUpdateHitPoints = true;

  Bindable<std::string> Name, PlayerId;  // the base's, and its owner
  Bindable<Entities> Type;
  Bindable<int> SubType, UpgradeLevel;
  Bindable<Vector2> Location;
  Bindable<TileStates> BaseRelationship;  // how the owner stands to the player
  Bindable<Privacy> PrivacyType;
  Bindable<bool> BelongsToLocalPlayer, IsCity, IsArk;
  Bindable<ArkStates> ArkState;
  Bindable<bool> CanRename, CanDeploy;
  Bindable<bool> AttackToRevealRaidBoss;  // nobody knows yet what kind it is

  Bindable<int> Hitpoints, MaxHitpoints;
  Bindable<float> HitpointRecoveryPerHour;
  Bindable<bool> ShowHPBar;

  Bindable<std::vector<Ref<Squad>>> Squads;  // that belong there
  Bindable<int> MaxSquads;                   // how many of these have cards
  Bindable<int> CurrentTroops, TroopsInProduction, TotalTroops, MaxTroops;

  Bindable<int> CurrentCount, MaxCount;  // of its kind: that the player has, and may have
  Bindable<TimeSpan> InitialBuildTime;
  Bindable<int> AdditionalReignCost;

  /// What its level gives, and the same by what it is given for.
  Bindable<std::vector<ResourceAmount>> Loot;
  DictionaryWithNew<LootEventTypes, std::vector<ResourceAmount>> LootPerEvent;

  /// For lists that know where the base stands.
  Ref<Tile> MapTile;

  void Refresh() override;
  void RefreshHitPoints();
  /// Shows the present name again where there is nothing to rename, and when the server refuses.
  void Rename(const std::string& newName);
  /// And closes the dialogs over it.
  void ShowOnMap();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowNothing();
  void ShowTroops(const Base& base);
  void ShowLooks(const Base& base);
  void ShowLoot(const Base& base);

  void BaseStateUpdated(const Server::UpdateBaseStates& update);
  void SquadStateUpdated(const Server::UpdateSquadStates& update);
  void CardStateUpdated(const Server::UpdateInventoryState& update);
  Task TimedUpdate();

  TaskHandle refreshHitPoints_;
};
