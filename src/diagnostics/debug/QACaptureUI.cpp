#include "diagnostics/debug/QACaptureUI.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"

MEMBERS(QACaptureUI, text, lifetime)

void QACaptureUI::OnStart() { startingAlpha_ = text->colour->a; }

void QACaptureUI::OnUpdate() {
  Colour colour = text->colour;
  colour.a = startingAlpha_ * std::clamp(timer_, 0.0f, 1.0f);
  text->colour = colour;
  if (lifetime <= 0) return Object().Destroy();
  // What is left grows less while it divides: the text is gone some time before its object.
  timer_ -= Clock::DeltaTime() / lifetime;
  lifetime -= Clock::DeltaTime();
}
