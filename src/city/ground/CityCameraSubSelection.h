#pragma once

#include "engine/animation/Animator.h"
#include "engine/objects/SceneEvent.h"

/// On the menu of the city's buildings, for a closer look at one: leads the camera to the
/// CityBuildingSelectionCameraNode below the building, and back. The menu shows a state for each.
class CityCameraSubSelection : public Component {
 public:
  Handle<Animator> contextMenuAnimator;
  std::string selectionStateName, deselectionStateName, resetStateName;

  // For the menu's buttons and events. Nothing happens where the building has no such place.
  void MoveToSelectionCameraNode();
  void MoveToRootCameraNode();
  /// The menu is as it was at first; the camera stays.
  void Reset();

  /// What has happened, for CityCameraSubSelectionCallbacks.
  static Global<Event<>> MovingToRootCameraNode, MovingToSelectionCameraNode, ResettingCameraNode;

 private:
  Handle<SceneObject> root_;  // where the closer look began
};
