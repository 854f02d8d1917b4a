#pragma once

#include "city/buildings/DockedArk.h"
#include "city/buildings/OversightTimes.h"
#include "views/entities/EntityView.h"

enum class CityTiles : std::int32_t;

/// A building of the city, standing or planned, with all that the player can do to it: for menus
/// and dialogs. The signs above the buildings are BuildingSimpleViews.
class BuildingView : public EntityView, public OversightTimes, public DockedArk {
 public:
  /// What opens a locked building: its next level, or that it is cleared away.
  enum class UnlockType { Building, Plot, None };

  Bindable<int> CurrentCount, MaxCount;  // of its type, in the whole city
  Bindable<bool> HasUpgrades;            // there are levels beyond the first
  Bindable<bool> NewBuild;               // only planned
  Bindable<bool> Locked, Open, IsMonsterNest;
  // What the player can do to a building that stands, while nothing else is done to it.
  Bindable<bool> CanUpgrade, CanUnlock, CanClear, CanDemolish;
  Bindable<bool> Obstruction;         // has to go before something can be built here
  Bindable<int> ObstructedPlotCount;  // how many more slots it covers
  Bindable<bool> HasReward;           // for who removes it
  Bindable<bool> Attackable;          // the same, but it must be beaten
  Bindable<bool> CanDelete, DemolishPrerequisitesMet;
  Bindable<TimeSpan> DemolishDuration;
  Bindable<std::vector<Prerequisite>> DemolishPrerequisites;
  Bindable<bool> DemolishInProgress;
  Bindable<bool> IsCrafting;

  void RefreshImmediate() override;

  // For buttons. `instant` means at once, for gold.
  void OnBuildingCreatePressed(bool instant);
  void OnBuildingUpgradePressed(bool instant);
  void OnBuildingInstantCompletePressed();
  /// The player confirms it, unless it is something that stands in the way.
  void OnBuildingDestroyPressed(bool instant);
  void RequestHelp();

  /// What would open the building now.
  static UnlockType GetUnlockType(const Entity& building);
  /// Opens it in the next frame if that costs nothing, and tells how.
  UnlockType AutoUnlock();
  /// The same; otherwise shows what is needed for it.
  UnlockType Unlock();

  // They open dialogs about the building.
  void ShowDetails();
  void ShowRequirements();
  void ShowSpeedups();
  void ShowReward();
  void ShowUpgradeBreakdown();
  void OpenOversightDetails();
  void ShowAttack();

 protected:
  ViewQueue* Manager() const override;

 private:
  using Order = void (*)(const Ref<Entity>& building, bool instant);
  static void BeginWhenFree(const Ref<Entity>& building, bool instant, Order order);

  void ShowNoBuilding();
  void ShowPlace(const Entity& building);
  void ShowObstacle(const EntityDefinition& kind);
  void ShowNextDeed(const Entity& building);
  void ShowDemolition(const Entity& building);
  /// Tells the player why not.
  bool CheckCanDestroyBuilding() const;
};

class BuildingViewManager : public ViewManager<BuildingViewManager, ViewQueue::Group::Buildings> {};
