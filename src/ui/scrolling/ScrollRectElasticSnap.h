#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"

class ScrollView;

/// Lets the scroll view beside it glide to where its owner says, until a finger takes hold of it.
class ScrollRectElasticSnap : public Component {
 public:
  /// Where along the view a finger has let go.
  SceneEvent<float> onReleased;

  /// From 0 to 1 along the view.
  void SnapTo(float position, bool immediate = false);
  void StopSnapping() { target_.reset(); }
  bool IsSnapping() const { return target_.has_value(); }

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  float Position() const;
  void SetPosition(float position);

  Handle<ScrollView> view_;
  std::optional<float> target_;
};
