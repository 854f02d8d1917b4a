#pragma once

#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "engine/objects/SceneEvent.h"
#include "model/events/EventItem.h"

/// Over the event board: the most important event that runs, with its texts. It unfolds while the
/// board is near the middle of the screen.
class EventBoardSimpleView : public AdditionalBuildingInfoView {
 public:
  Bindable<bool> IsUnlocked, NoEventsToShow;
  Bindable<Ref<EventItem>> Event;
  Bindable<int> NumberOfRunningEvents;

  float timeBetweenDistanceChecks = 0.5f;      ///< in seconds
  float maxDistanceFromCentreToExpand = 0.5f;  ///< in parts of the screen
  SceneEvent<> onExpand, onContract;

  void Refresh() override;

 protected:
  void OnEnable() override;

 private:
  Task CheckVisibility();
  void Expand(bool expand);

  bool isExpanded_ = true;  // as the scene has it
};
