// What signs on the map do when the camera comes nearer or goes away.
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"

namespace {

/// Tells whether the player is near enough for what only matters then.
class OverlayFader : public Component {
 public:
  float fadeOutThreshold = 1.2f;
  Bindable<bool> Visible{true};

 protected:
  void OnEnable() override {
    Listen(MapView::Instance->mapCamera->ZoomAmount,
           [this](float zoom) { Visible = zoom < fadeOutThreshold; });
  }
};
MEMBERS(OverlayFader, fadeOutThreshold, Visible)

/// Keeps its canvas readable from far away: it grows as the camera goes back. The player touches it
/// through that camera.
class OverlayScaler : public Component {
 protected:
  void OnCreate() override { original_ = GetTransform().LocalScale(); }
  void OnEnable() override {
    const MapCamera& seen = *MapView::Instance->mapCamera;
    Object().Get<Canvas>()->camera = seen.Camera;
    Listen(seen.ZoomAmount,
           [this](float zoom) { GetTransform().SetLocalScale(original_ * std::max(zoom, 1.0f)); });
  }

 private:
  Vector3 original_;
};
MEMBERS(OverlayScaler)

}  // namespace
