#pragma once

#include "city/ground/CityDelayedPopulationManager.h"
#include "engine/values/Ref.h"

class BuildingAlert;
class CityCamera;
class CityTile;
class Entity;
class RectTransform;

/// What floats over the building in a slot: its level and progress, a lock, and what waits there:
/// an alert, which a tap takes, and a notification, which only tells. All come after the buildings,
/// one after the other.
class BuildingSigns {
 public:
  explicit BuildingSigns(CityTile& tile) : tile_(tile) {}

  // Templates.
  Handle<SceneObject> levelAsset, lockAsset;

  /// With what waits there; of a new building, that stays quiet for a while.
  void AddLevel(bool activateCooldown = false);
  void RemoveLevel();
  void AddLock();
  void RemoveLock() { lock_.Remove(); }
  /// The building has changed.
  void Refresh();
  /// With their slot.
  void SetVisible(bool visible);
  /// Of the signs of all these slots: what would lie half under a plate or button of the interface,
  /// or under a larger sign, is left out until there is room for it.
  static void LeaveOutCovered(const std::vector<Handle<CityTile>>& slots, const CityCamera& camera);
  /// Notifications withdraw while something is selected. Where the player has just been, they stay
  /// quiet for a while.
  void ShowNotification(bool show, bool activateCooldown = false);

  /// None while there is none.
  Handle<BuildingAlert> Alert() const;
  const DelayedObject& Level() const { return level_; }
  /// Where they hang.
  Handle<RectTransform> Root() const;

 private:
  void OnLevelPlaced(SceneObject& placed);
  /// The template of a marker that the building's definition names.
  void AddMarker(DelayedObject& marker, std::int32_t asset);
  /// What the building shows of its own business.
  void AddInfo(const SceneObject& level);
  void Arrange(SceneObject& placed) const;

  CityTile& tile_;
  DelayedObject level_, info_, alert_, notification_, lock_;
  bool isNew_ = false;  // the building
};
