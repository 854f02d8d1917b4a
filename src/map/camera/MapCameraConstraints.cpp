#include "engine/objects/Members.h"
#include "engine/world/BoxCollider.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"

namespace {

/// While it is enabled, the map's camera stays within a box around the place that it looks at then.
class MapCameraConstraints : public Component {
 public:
  Handle<BoxCollider> boxCollider;

 protected:
  void OnEnable() override { StartTask(Constrain()); }
  void OnDisable() override {
    StopAllTasks();
    if (MapView::Instance) MapView::Instance->mapCamera->ConstrainMovement({});
  }

 private:
  Task Constrain() {
    co_await Until([] { return bool(MapView::LastKnownLocation()); });
    const Vector2 cell = *MapView::LastKnownLocation();
    boxCollider->GetTransform().SetPosition(Grid::GridReferenceToPosition(cell.x, cell.y));
    MapView::Instance->mapCamera->ConstrainMovement(boxCollider);
  }
};
MEMBERS(MapCameraConstraints, boxCollider)

}  // namespace
