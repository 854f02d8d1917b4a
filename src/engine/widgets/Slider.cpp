#include "engine/widgets/Slider.h"

#include <cmath>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"

MEMBERS(Slider, minimum, maximum, value, wholeNumbers, fill, onValueChanged)

void Slider::OnCreate() {
  BaseHookRuns<Slider, "OnCreate">();
  value.Silent() = told_ = Limited(value);
  ShowValue();
}

float Slider::Limited(float wanted) const {
  if (wholeNumbers) wanted = std::round(wanted);
  if (!(wanted > minimum)) return minimum;  // also what is not a number
  return std::min<float>(wanted, std::max<float>(maximum, minimum));
}

void Slider::OnChanged(const void* property) {
  BaseHookRuns<Slider, "OnChanged">();
  Slidable::OnChanged(property);
  value.Silent() = Limited(value);
  ShowValue();
  if (std::exchange(told_, value) != value) onValueChanged(value);
}

void Slider::ShowValue() const {
  float range = maximum - minimum, part = range > 0 ? (value - minimum) / range : 0;
  if (fill) {
    PlaceOnTrack(*fill, 0, part);
    fill->Object().SetActive(part > 0);
  }
  if (handle) PlaceOnTrack(*handle, part, part);
}

void Slider::OnHandleMoved(float start) { value = minimum + start * (maximum - minimum); }
