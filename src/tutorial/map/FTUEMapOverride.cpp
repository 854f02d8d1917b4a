#include "engine/objects/Members.h"
#include "engine/world/BoxCollider.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/map/MapTargets.h"

namespace {

/// Keeps the player at the first tile of the map that he must still take, once that is known: he
/// can select no other, and the camera stays near. All that lasts until a later phase changes it,
/// or the tutorial ends.
class FTUEMapOverride : public Component {
 public:
  Handle<BoxCollider> boxCollider;  ///< where the camera may go, around the tile
  Curve zoomOverride;
  bool lockCameraInPlace = false;  ///< fingers can't move it
  bool constrainMovement = false;
  bool incrementPhaseStep = false;  ///< counts as a step

 protected:
  void OnEnable() override { StartTask(Restrict()); }

 private:
  Task Restrict() {
    std::optional<MapTargets> targets;
    co_await Until([&] {
      targets = MapTargets::Attackable();
      return targets && targets->first;
    });
    const IntVector2 cell = *targets->first;
    MapView& map = *MapView::Instance;
    if (constrainMovement) {
      if (boxCollider) {
        boxCollider->GetTransform().SetPosition(Grid::GridReferenceToPosition(cell.x, cell.y));
      }
      map.mapCamera->ConstrainMovement(
          boxCollider, zoomOverride.keys.empty() ? nullptr : &zoomOverride, lockCameraInPlace);
    }
    map.selection->RestrictTileSelection(cell);
    FTUEManager::Instance->OnLeave += &Lift;
    if (incrementPhaseStep) FTUEManager::Instance->IncrementCurrentPhaseStep(Name());
  }

  static void Lift() {
    if (!MapView::Instance) return;
    MapView::Instance->mapCamera->LiftConstraints();
    MapView::Instance->selection->RestrictTileSelection({});
  }
};
MEMBERS(FTUEMapOverride, boxCollider, zoomOverride, lockCameraInPlace, constrainMovement,
        incrementPhaseStep)

}  // namespace
