// Cameras fly to what the tutorial is about.
#include "city/ground/CityCamera.h"
#include "city/ground/CityMapView.h"
#include "city/ground/CityMarkers.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "model/player/PlayerState.h"
#include "tutorial/FTUEManager.h"

namespace {

/// From where the camera looks at a place, at its own height.
Vector3 ViewpointOf(const GameCamera& camera, Vector3 place) {
  const Vector3 middle = camera.movement.Place().value_or(place);
  const Vector3 way = place - middle;
  return camera.Camera->GetTransform().Position() + Vector3{way.x, 0, way.z};
}

/// Flies over the map as soon as it is enabled. The player has the camera back with
/// EnableMapCamera, or at the end of the tutorial.
class FTUECameraLerp : public CameraLerp {
 public:
  enum class FTUEPointOfInterest { CrashedArk, AttackableTile, DefenderCity };

  FTUEPointOfInterest pointOfInterest = FTUEPointOfInterest::AttackableTile;
  Vector2 targetOffset;  ///< from there, in cells
  SceneEvent<> onAnimationComplete;

  void SetTargetOffset(Vector3 offset) { targetOffset = offset.XY(); }

 protected:
  void OnEnable() override { StartTask(SetUpCamera()); }
  void OnLerpComplete() override {
    MapView::Instance->MoveTo({.DesiredFocusPoint = target_});
    onAnimationComplete();
  }

 private:
  /// The player's city, and the first and the last tile that the server names.
  std::optional<Vector2> PointOfInterest() const {
    const std::vector<Vector2>& targets = PlayerState::me->MapTargets;
    if (pointOfInterest == FTUEPointOfInterest::CrashedArk) return PlayerState::me->CityLocation;
    if (targets.empty()) return {};
    return pointOfInterest == FTUEPointOfInterest::DefenderCity ? targets.back() : targets.front();
  }

  Task SetUpCamera() {
    co_await Until([] { return MapView::Instance && PlayerState::me; });
    MapCamera& camera = *MapView::Instance->mapCamera;
    camera.SetEnabled(false);
    FTUEManager::Instance->OnLeave += {&camera, [&camera] { camera.SetEnabled(true); }};
    co_await Until([this] { return PointOfInterest().has_value(); });
    target_ = *PointOfInterest() + targetOffset;
    const IntVector2 cell = IntVector2::FromVector2(target_);
    Move(*camera.Camera, ViewpointOf(camera, Grid::GridReferenceToPosition(cell.x, cell.y)));
  }

  Vector2 target_;
};
MEMBERS(FTUECameraLerp, pointOfInterest, targetOffset, onAnimationComplete, SetTargetOffset)
ENUM_MEMBERS(FTUECameraLerp::FTUEPointOfInterest, CrashedArk, AttackableTile, DefenderCity)

/// Flies over the city to one of its slots as soon as it is enabled.
class FTUECityCameraLerp : public CameraLerp {
 public:
  CityTiles endTile{};
  SceneEvent<> onAnimationComplete;

 protected:
  void OnEnable() override { StartTask(SetUpCamera()); }
  void OnLerpComplete() override {
    // It may have been on another way meanwhile.
    if (const auto camera = CityCamera::Current()) camera->SnapTo(target_);
    onAnimationComplete();
  }

 private:
  Task SetUpCamera() {
    co_await Until([this] { return CityMapView::TileAt(endTile) && CityCamera::Current(); });
    const SceneObject& slot = CityMapView::TileAt(endTile)->Object();
    const auto nodes = slot.GetAllInChildren<CityBuildingCameraRootNode>();
    const SceneObject& target = nodes.empty() ? slot : nodes.back()->Object();
    target_ = target.GetTransform().Position();
    const CityCamera& camera = *CityCamera::Current();
    Move(*camera.Camera, ViewpointOf(camera, target_));
  }

  Vector3 target_;
};
MEMBERS(FTUECityCameraLerp, endTile, onAnimationComplete)

}  // namespace
