#include "city/ground/CityCamera.h"

#include <cmath>

#include "engine/input/PointerEvents.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/Screen.h"
#include "ui/sound/GlobalAudioListener.h"

MEMBERS(CityCamera, city, audioListenerDistance, OnDeselected)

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

bool CityCamera::IsAt(const SceneObject& object) const {
  constexpr float kNear = 0.1f;
  const std::optional<Vector3> middle = movement.Place();
  const Vector3 place = object.GetTransform().Position();
  return middle && std::hypot(place.x - middle->x, place.z - middle->z) < kNear;
}

Handle<SceneObject> CityCamera::InterfaceAt(Vector2 screenPoint) const {
  const Handle<SceneObject> widget = PointerEvents::topmostAt(screenPoint);
  const bool isCity = widget && city && widget->GetTransform().IsBelow(city->GetTransform());
  return isCity ? nullptr : widget;
}

void CityCamera::OnEnable() {
  // They come before the gesture itself, which asks for it.
  Listen(Gestures::Touches,
         [this](const TouchGesture& touch) { ignoreUIElements = !IsInterfaceAt(touch.position); });
  Listen(Gestures::PinchStarts, [this](const PinchGesture& pinch) {
    ignoreUIElements = !IsInterfaceAt(pinch.centre * Screen::size);
  });
  GameCamera::OnEnable();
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
