/*
 * Turns presses and drags into a wanted start of the handle, which OnHandleMoved of the derived
 * class makes into a value. A press fixes grabbedAt_, and later drags subtract it.
 */
#include "engine/widgets/Slidable.h"

#include "engine/objects/Members.h"
#include "engine/widgets/ScreenRay.h"

MEMBERS(Slidable, vertical, handle)

/// Where the finger is along the track.
float Slidable::PartOfTrack(const PointerEventData& data) const {
  const RectTransform* track = handle ? handle->Parent()->AsRect() : GetTransform().AsRect();
  std::optional<Vector2> place;
  if (track) place = ScreenRay(data.position, *this).Across(*track);
  // Not limited to 0 to 1; a finger that misses the track's plane counts as 0.
  return !place ? 0 : vertical ? place->y : place->x;
}

void Slidable::PlaceOnTrack(RectTransform& rect, float start, float end) const {
  auto axis = vertical ? &Vector2::y : &Vector2::x;
  Vector2 low = *rect.anchorMin, high = *rect.anchorMax;
  low.*axis = start;
  high.*axis = end;
  rect.anchorMin = low;
  rect.anchorMax = high;
}

void Slidable::OnPointerDown(PointerEventData& data) {
  Selectable::OnPointerDown(data);
  if (!CanBeUsed()) return;
  auto axis = vertical ? &Vector2::y : &Vector2::x;
  Vector2 start = handle ? *handle->anchorMin : Vector2{},
          end = handle ? *handle->anchorMax : start;
  if (handle && ScreenRay(data.position, *this).Hits(*handle)) {
    // Keeps the handle from jumping when it is grabbed off its start.
    grabbedAt_ = PartOfTrack(data) - start.*axis;
  } else {
    // Pressed at 0.7, a handle from 0.2 to 0.4 gets 0.1 here and starts at 0.6.
    grabbedAt_ = (end - start).*axis / 2;  // its middle jumps to the finger
    OnHandleMoved(PartOfTrack(data) - grabbedAt_);
  }
}

void Slidable::OnDrag(PointerEventData& data) {
  if (CanBeUsed()) OnHandleMoved(PartOfTrack(data) - grabbedAt_);
}
