// What fits cameras and canvases to the device.
#include "core/device/FeatureSupport.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"

namespace {

/// A field of view that goes with one shape of the screen.
struct RatioFoV {
  Vector2 ratio;
  float fov = 0;

  float Aspect() const { return ratio.x / ratio.y; }
};
MEMBERS(RatioFoV, ratio, fov)

/// Gives a camera the field of view for the screen's shape, on the line through two known ones.
class FieldOfViewScaler : public Component {
 public:
  RatioFoV ratioFoV1, ratioFoV2;
  Handle<Camera> fovCamera;

  void CalculateFoV() {
    if (!fovCamera) return;
    const Vector2 screen = Screen::size;
    const float along =
        (screen.x / screen.y - ratioFoV1.Aspect()) / (ratioFoV2.Aspect() - ratioFoV1.Aspect());
    fovCamera->fieldOfView = ratioFoV1.fov + along * (ratioFoV2.fov - ratioFoV1.fov);
  }

 protected:
  void OnCreate() override { CalculateFoV(); }
};
MEMBERS(FieldOfViewScaler, ratioFoV1, ratioFoV2, fovCamera, CalculateFoV)

class PixelPerfectSupport : public Component {
 public:
  Handle<Canvas> canvas;

 protected:
  void OnStart() override {
    using enum FeatureSupport::FeatureType;
    if (canvas) canvas->pixelPerfect = FeatureSupport::IsFeatureSupported(PixelPerfect);
  }
};
MEMBERS(PixelPerfectSupport, canvas)

/// For canvases in scenes that don't have the interface's camera.
class ApplyUICameraToCanvas : public Component {
 public:
  Handle<Canvas> canvas;

 protected:
  void OnEnable() override {
    const Handle<SceneObject> camera = Scenes::FindByTag("UI Camera");
    if (canvas && camera) canvas->camera = camera->Get<Camera>();
  }
};
MEMBERS(ApplyUICameraToCanvas, canvas)

}  // namespace
