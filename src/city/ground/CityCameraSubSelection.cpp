#include "city/ground/CityCameraSubSelection.h"

#include "city/ground/CityCamera.h"
#include "city/ground/CityMarkers.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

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
