/*
 * Turns selections into camera movement and zoom. OnSelected glides to the target and switches
 * between the zoom for a selection, a closer look and the whole city; zoomBefore_ carries the way
 * back from one call to a later one. OnLateUpdate ends a mere look once the glide is over.
 */
#include "city/ground/CityCamera.h"

#include <cmath>
#include <utility>

#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/SceneObject.h"
#include "ui/sound/GlobalAudioListener.h"

MEMBERS(CityCamera, audioListenerDistance, OnDeselected)

Handle<CityCamera> CityCamera::Current() {
  return Handle<CityCamera>(dynamic_cast<CityCamera*>(GameCamera::current.get()));
}

void CityCamera::OnSelected(bool selected, const Handle<SceneObject>& target, bool subSelection,
                            bool viewOnly) {
  selected_ = selected;
  viewOnly_ = viewOnly;
  TargetGameObject = target;
  if (selected) MoveTo(target->GetTransform().Position());
  if (subSelection) {
    // Several closer looks in a row lead back to the zoom before the first.
    if (!zoomBefore_) zoomBefore_ = zoom.Point();
    // A depth of 30 and one of -30 both give -30.
    zoom.CheckForThreshold(selected, -std::abs(target->GetTransform().LocalPosition().z));
  } else if (zoomBefore_) {
    zoom.GlideTo(*std::exchange(zoomBefore_, {}));
  } else {
    zoom.CheckForThreshold(selected);
  }
}

void CityCamera::OnEnable() {
  GameCamera::OnEnable();
  const auto corners = world->GetTransform().AsRect()->WorldCorners();
  movement.SetBounds(GroundArea{corners[0], corners[3] - corners[0], corners[1] - corners[0]});
  if (const auto& ears = GlobalAudioListener::Instance) {
    ears->Track(GetTransform(), {0, 0, audioListenerDistance});
  }
}

void CityCamera::OnDisable() {
  if (const auto& ears = GlobalAudioListener::Instance) ears->StopTracking();
}

void CityCamera::OnLateUpdate() {
  GameCamera::OnLateUpdate();
  if (viewOnly_ && !IsMoving()) selected_ = viewOnly_ = false;
}
