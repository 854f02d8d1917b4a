/*
 * Starts a task on creation, on enabling or on both, as the flags say, which sets the slider and
 * tells its listeners.
 */
#include "core/scenes/SliderStartingValue.h"

#include "core/math/MathUtils.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Slider.h"

MEMBERS(SliderStartingValue, onAwake, onEnable, normalisedValue)

void SliderStartingValue::OnCreate() {
  if (onAwake) StartTask(SetSlider());
}

void SliderStartingValue::OnEnable() {
  if (onEnable) StartTask(SetSlider());
}

Task SliderStartingValue::SetSlider() {
  co_await EndOfFrame();
  Handle<Slider> slider = Object().Get<Slider>();
  if (!slider) co_return;
  // With a range from 10 to 30, a normalised value of 0.25 gives 15.
  slider->value = MathUtils::Lerp(*slider->minimum, *slider->maximum, normalisedValue);
  slider->onValueChanged(*slider->value);
}
