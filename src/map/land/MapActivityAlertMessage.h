#pragma once

#include "engine/objects/Component.h"

class Animator;
class Text;
enum class MapActivityAlertTypes : std::int32_t;

/// Tells for a moment, above the place, what has happened there. It goes away by itself.
class MapActivityAlertMessage : public Component {
 public:
  Handle<Text> message;
  Handle<Animator> messageAnimator;
  std::string animationName;

  void SetAlertType(MapActivityAlertTypes type);

 protected:
  /// Whoever comes back to the map does not find it there.
  void OnDisable() override;

 private:
  Task PlayOnce();
};
