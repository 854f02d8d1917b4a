#pragma once

#include <optional>

#include "ui/cameras/GameCamera.h"

/// Looks at the city from above: the player drags the ground, also where a building stands, and the
/// camera glides to what he selects.
class CityCamera : public GameCamera {
 public:
  /// How far ahead the player's ears are.
  float audioListenerDistance = 10;

  /// What was selected or deselected last.
  Handle<SceneObject> TargetGameObject;

  /// Glides to the object, if that is selected, and keeps to the zoom for what is selected. A
  /// closer look at a part of a building brings that range nearer by the depth of the target, in
  /// percent of it; the next call leads back from there. After a mere look it is the range of the
  /// whole city again.
  void OnSelected(bool selected, const Handle<SceneObject>& target, bool subSelection = false,
                  bool viewOnly = false);
  void OnDeselected() { OnSelected(false, {}); }
  /// The one in use; none while the player looks at something else.
  static Handle<CityCamera> Current();

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;
  bool HasSelection() const override { return selected_; }

 private:
  bool selected_ = false, viewOnly_ = false;
  std::optional<float> zoomBefore_;  // the closer look
};
