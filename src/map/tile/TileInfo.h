#pragma once

#include "assets/BindableAsset.h"
#include "engine/assets/Sprite.h"
#include "engine/language/DateTime.h"
#include "model/map/LightweightTileInfo.h"

class BaseSelectorView;
class BaseView;
class LootEventListView;
class TileView;
enum class Strings : std::int32_t;
enum class Teleports : std::int32_t;

/// What the player can do with a tile and what speaks against it, for the panel that offers it and
/// the dialog that describes the tile.
class TileInfo : public LightweightTileInfo {
 public:
  Handle<TileView> tileView;
  // These a scene may do without.
  Handle<BaseSelectorView> bases;  ///< from which the distance is measured
  Handle<BaseView> baseView;       ///< whose loot this shows:
  Handle<LootEventListView> loot;

  BindableAsset<Sprite> Icon;
  Bindable<std::string> LevelTypeDesc;  ///< its name, with the level where that matters
  Bindable<std::string> HPTypeDesc, HPAmountDesc;
  Bindable<float> HPRecoveryPerHour;  ///< where something stands
  /// What speaks against an attack or keeps the player from it, the most important alone; empty
  /// where nothing does.
  Bindable<std::string> Warning;

  // The time that runs there.
  Bindable<bool> HasTimer;
  Bindable<DateTime> CurrentTimer;  ///< its end
  Bindable<std::string> CurrentTimerText;
  Bindable<bool> HasProtectionTimer;  ///< nobody may attack there for a known time

  // What the player may do, beyond what the tile itself allows.
  Bindable<bool> CanAttack, OnlyReinforcable;
  Bindable<bool> ContainsOwnArk;
  Bindable<bool> ShowTeleportButton;
  Bindable<bool> CanReturnDarkShrineSquad;
  Bindable<bool> CanDonateToMonument, CanViewDonationLog;
  Bindable<bool> CanCancelTeleport;

  Bindable<bool> ShowRewards, ShouldShowResources;

  void RefreshTileView(const Ref<::Tile>& tile) override;
  /// Which teleport ends if the player cancels it here.
  Teleports CancelableTeleport() const;
  void OnBaseSelected();

 protected:
  void OnEnable() override;
  void RefreshHP() override;

 private:
  bool IsOwn() const;
  bool IsHeldDebrisTower() const;
  bool SufficientReign() const;
  Strings FindWarning() const;
  std::string FindObstacle(bool isPlayersSide) const;
  bool MayCancelMonumentTeleport() const;
  void ShowDescription();
  void ShowTimer();
  void ShowTimer(Strings text, DateTime end);
  void ShowMonument();
  void ListBases();
};
