/*
 * Keeps a number within its limits and shows it by fill and handle, at once or in a run. Each
 * changed property goes through OnChanged, which limits the value, shows it and then tells of it.
 */
#include "engine/widgets/Slider.h"

#include <cmath>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

MEMBERS(Slider, minimum, maximum, value, wholeNumbers, fill, runsFor, onValueChanged)

void Slider::OnCreate() {
  BaseHookRuns<Slider, "OnCreate">();
  value.Silent() = told_ = Limited(value);
  Place(Part());
}

void Slider::OnEnable() {
  BaseHookRuns<Slider, "OnEnable">();
  Slidable::OnEnable();
  Place(Part());
}

float Slider::Limited(float wanted) const {
  if (wholeNumbers) wanted = std::round(wanted);
  // Written so that NaN fails the comparison as well.
  if (!(wanted > minimum)) return minimum;  // also what is not a number
  return std::min<float>(wanted, std::max<float>(maximum, minimum));
}

void Slider::OnChanged(const void* property) {
  BaseHookRuns<Slider, "OnChanged">();
  Slidable::OnChanged(property);
  // Past the property's own notice, as a plain assignment would call OnChanged again.
  value.Silent() = Limited(value);
  ShowValue();
  // Comparing with told_ also catches a value that a new limit has moved.
  if (std::exchange(told_, value) != value) onValueChanged(value);
}

float Slider::Part() const {
  const float range = maximum - minimum;
  return range > 0 ? (value - minimum) / range : 0;
}

void Slider::ShowValue() {
  running_.Stop();
  if (runsFor > 0 && ActiveAndEnabled() && Part() != shown_) {
    running_ = StartTask(RunTo(Part()));
  } else {
    Place(Part());
  }
}

void Slider::Place(float part) {
  // Kept at every step, so a new run starts where a stopped one was.
  shown_ = part;
  if (fill) {
    PlaceOnTrack(*fill, 0, part);
    fill->Object().SetActive(part > 0);
  }
  if (handle) PlaceOnTrack(*handle, part, part);
}

Task Slider::RunTo(float part) {
  const float from = shown_;
  for (float time = 0; time < runsFor; time += Clock::DeltaTime()) {
    Place(std::lerp(from, part, time / runsFor));
    co_await NextFrame();
  }
  Place(part);
}

// OnChanged limits and rounds this.
void Slider::OnHandleMoved(float start) { value = minimum + start * (maximum - minimum); }
