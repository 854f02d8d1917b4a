#pragma once

#include "engine/animation/Animator.h"
#include "engine/objects/SceneEvent.h"

/// On the menu of a building that offers a closer look: leads the city's camera from the building
/// to the CityBuildingSelectionCameraNode below its CityBuildingCameraRootNode, and back. The menu
/// shows a state for each.
class CityCameraSubSelection : public Component {
 public:
  Handle<Animator> contextMenuAnimator;
  std::string selectionStateName, deselectionStateName, resetStateName;

  // For the menu's buttons and events. Nothing happens where the building has no such place.
  void MoveToSelectionCameraNode();
  void MoveToRootCameraNode();
  /// The menu is as it was at first; the camera stays.
  void Reset();

  /// Whoever calls it leads the player back from any closer look.
  static Global<Event<>> MoveToRoot;
  /// What has happened, for CityCameraSubSelectionCallbacks.
  static Global<Event<>> MovingToRootCameraNode, MovingToSelectionCameraNode, ResettingCameraNode;

 protected:
  void OnEnable() override;

 private:
  Handle<SceneObject> root_;  // where the closer look began
};
