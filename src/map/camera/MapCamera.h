#pragma once

#include "engine/objects/Bindable.h"
#include "model/map/IntVector2.h"
#include "ui/cameras/GameCamera.h"

class BoxCollider;

/// Looks at the world map, and stays above the part of it that is open to the player.
class MapCamera : public GameCamera {
 public:
  /// How many times more it shows than at first: for what grows and fades with it.
  Bindable<float> ZoomAmount{1};

  /// The cell in the middle of its view, and the one under a point of the screen.
  IntVector2 Cell() const;
  IntVector2 CellAt(Vector2 screen) const;
  /// So many cells to each side of the middle one can be in sight, however the player zooms.
  int Reach() const;
  /// Places are cells, also between two.
  void SnapToCell(Vector2 cell);
  void MoveToCell(Vector2 cell);
  void ForceToFullZoom();

  /// Where it may look instead of everywhere on the player's map. Locked, fingers can't move it.
  /// Without a curve the zoom stays as it is.
  void ConstrainMovement(const Handle<BoxCollider>& box, const Curve* zoomCurve = nullptr,
                         bool lockCameraInPlace = false);
  /// The player has it back as it was at first.
  void LiftConstraints() { ConstrainMovement({}, &ownZoom_); }

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void RefreshBounds();

  std::optional<GroundArea> constraint_;
  Curve ownZoom_;
};
