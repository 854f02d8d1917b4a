#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
#include "engine/objects/SceneEvent.h"
#include "model/heroes/CraftingState.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

class Equipment;

/// What the player's forge works on, and what he can do about it.
class CraftingStateView : public NetworkItemView<ItemView<Ref<CraftingState>>> {
 public:
  Bindable<bool> IsCrafting;
  Bindable<ResourceAmount> CurrentJob;            ///< the recipe, also of what is done
  Bindable<Ref<Equipment>> CurrentJobMainOutput;  ///< of the lowest level that may come of it
  Bindable<DateTime> EndDate;
  Bindable<TimeSpan> RemainingTime;
  Bindable<float> JobProgress;  ///< 0 to 1; time that was saved counts as done

  SceneEvent<> OnStartCrafting, OnEndCrafting;

  void Refresh() override;

  // For buttons.
  /// If the player is sure.
  void CancelCrafting();
  void SpeedupCrafting();

 protected:
  void OnEnable() override;

 private:
  void ShowJob();
  void ShowTime();

  TaskHandle following_;
};
