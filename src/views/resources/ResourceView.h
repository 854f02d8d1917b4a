#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
#include "ui/lists/DynamicListView.h"

/// One line of a cost, a reward or the contents of something.
class ResourceView : public ItemView<ResourceAmount> {
 public:
  Bindable<int> Amount, NonZeroAmount, Level;
  Bindable<int> CurrentAmount;        ///< that the player has
  Bindable<int> MaxAmount, Headroom;  ///< what he can store, and how much more than this line
  Bindable<TimeSpan> Duration;        ///< the amount as seconds
  Bindable<bool> CanAfford, HideLabel, HasEvent;

  void Refresh() override;

  /// Puts an item's effect into its texts: {0} is the value, "5m" of a speed-up, and {1} what it
  /// is of.
  static void ProcessLabels(LabelCells& labels, Resources type);

 protected:
  void OnEnable() override;
};

/// What the player has of one resource.
class CurrentResourceView : public ItemView<Resources> {
 public:
  Resources resourceType{};
  Bindable<int> Amount;

  void Refresh() override;

 protected:
  void OnEnable() override;
};
