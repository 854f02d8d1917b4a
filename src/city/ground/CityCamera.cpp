#include "city/ground/CityCamera.h"

#include <cmath>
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
  const float shift = subSelection ? std::abs(target->GetTransform().LocalPosition().z) : 0;
  if (selected) MoveTo(target->GetTransform().Position());
  zoom.CheckForThreshold(selected, shift);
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
