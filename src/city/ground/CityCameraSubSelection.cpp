#include "city/ground/CityCamera.h"
#include "city/ground/CityMarkers.h"
#include "diagnostics/VNOutput.h"
#include "engine/animation/Animator.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"

namespace {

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

}  // namespace

MEMBERS(CityCameraSubSelection, contextMenuAnimator, selectionStateName, deselectionStateName,
        resetStateName, MoveToSelectionCameraNode, MoveToRootCameraNode, Reset)

Global<Event<>> CityCameraSubSelection::MovingToRootCameraNode;
Global<Event<>> CityCameraSubSelection::MovingToSelectionCameraNode;
Global<Event<>> CityCameraSubSelection::ResettingCameraNode;

void CityCameraSubSelection::MoveToSelectionCameraNode() {
  const Handle<CityCamera> camera = CityCamera::Current();
  const Handle<SceneObject> target = camera ? camera->TargetGameObject : nullptr;
  if (!target || root_) return;
  const auto closer = target->GetInChildren<CityBuildingSelectionCameraNode>();
  if (!closer) {
    return VNOutput::LogError("Failed to find city camera selection for: " + target->Path());
  }
  root_ = target;
  camera->OnSelected(true, closer->Object(), true);
  if (contextMenuAnimator) contextMenuAnimator->Play(selectionStateName);
  MovingToSelectionCameraNode();
}

void CityCameraSubSelection::MoveToRootCameraNode() {
  const Handle<CityCamera> camera = CityCamera::Current();
  if (!camera || !root_ || camera->TargetGameObject == root_) return;
  camera->OnSelected(true, std::exchange(root_, {}));
  if (contextMenuAnimator) contextMenuAnimator->Play(deselectionStateName);
  MovingToRootCameraNode();
}

void CityCameraSubSelection::Reset() {
  root_ = {};
  if (!contextMenuAnimator) return;
  contextMenuAnimator->Play(resetStateName);
  contextMenuAnimator->Advance(0);
  ResettingCameraNode();
}

namespace {

/// Lets other parts of the scene follow the closer look.
class CityCameraSubSelectionCallbacks : public Component {
 public:
  SceneEvent<> MovingToRootCameraNode, MovingToSelectionCameraNode, ResettingCameraNode;

 protected:
  void OnEnable() override {
    using Look = CityCameraSubSelection;
    Listen(Look::MovingToRootCameraNode, [this] { MovingToRootCameraNode(); });
    Listen(Look::MovingToSelectionCameraNode, [this] { MovingToSelectionCameraNode(); });
    Listen(Look::ResettingCameraNode, [this] { ResettingCameraNode(); });
  }
};
MEMBERS(CityCameraSubSelectionCallbacks, MovingToRootCameraNode, MovingToSelectionCameraNode,
        ResettingCameraNode)

}  // namespace
