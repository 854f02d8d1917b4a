#pragma once

#include "engine/animation/Curve.h"
#include "engine/objects/SceneObject.h"

class Slider;

/// Moves its object from one place to another again and again: the hand that shows how to drag.
class AnimateBetweenPoints : public Component {
 public:
  Curve animationCurve;  ///< how much of the way is done when
  float animationSpeed = 1;
  Handle<SceneObject> dragFrom, dragTo;

  /// Between two local positions. Hidden and shown again, it begins anew, with the slider at 0.
  void SetAnimationPoints(Vector3 start, Vector3 end, Handle<Slider> slider = {});
  /// Between `dragFrom` and `dragTo`, wherever these go.
  void UseReferencedTransforms();
  void SetDragPositions(Vector3 from, Vector3 to);

 protected:
  void OnEnable() override;
  void OnDisable() override { StopAllTasks(); }

 private:
  Task Move(Callback<void(float)> place);
  void MoveBetweenPoints();

  Vector3 start_, end_;
  Handle<Slider> slider_;
  bool hasPoints_ = false;
};
