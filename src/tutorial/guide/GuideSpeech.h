#pragma once

#include <optional>

#include "engine/objects/RectTransform.h"
#include "ui/widgets/AutoType.h"
#include "ui/widgets/UIObjectPositioner.h"

/// The guide, who says something. At the lower edge of the screen he stands there himself, anywhere
/// else his portrait does.
class GuideSpeech : public Component {
 public:
  Handle<AutoType> text;
  Handle<SceneObject> figure, portrait;
  Handle<RectTransform> top;  ///< the highest part of what he says

  void Say(const std::string& words, UIPosition position);
  /// Goes out of the way of what the player shall touch there, and back when that is gone.
  void KeepClearOf(std::optional<Rect> place);

 private:
  void MoveTo(UIPosition position);
  bool Covers(Rect place) const;

  UIPosition wanted_{};
  std::optional<Rect> clear_;
};
