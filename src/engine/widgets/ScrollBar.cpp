/*
 * Shows value and size as the handle's place on the track, and turns a dragged handle back into a
 * value.
 */
#include "engine/widgets/ScrollBar.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"

MEMBERS(ScrollBar, value, size, onValueChanged)

void ScrollBar::OnChanged(const void* property) {
  BaseHookRuns<ScrollBar, "OnChanged">();
  Slidable::OnChanged(property);
  ShowValue();
  if (property == &value) onValueChanged(value);
}

void ScrollBar::ShowValue() const {
  if (!handle) return;
  float length = std::clamp<float>(size, 0, 1);
  // Size 0.25 and value 0.5 give a handle from 0.375 to 0.625.
  float start = std::clamp<float>(value, 0, 1) * (1 - length);
  PlaceOnTrack(*handle, start, start + length);
  handle->Object().SetActive(length < 1);
}

void ScrollBar::OnHandleMoved(float start) {
  // Undoes ShowValue: 0.375 / 0.75 is 0.5 again.
  if (size < 1) value = std::clamp(start / (1 - size), 0.0f, 1.0f);
}
