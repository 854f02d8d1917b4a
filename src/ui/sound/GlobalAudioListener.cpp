/*
 * Places its own transform at the tracked camera after the frame's other updates, or leaves it at
 * its parent's origin once tracking stops.
 */
#include "ui/sound/GlobalAudioListener.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(GlobalAudioListener)

void GlobalAudioListener::Track(Handle<Transform> camera, Vector3 offset) {
  tracked_ = camera;
  offset_ = offset;
}

void GlobalAudioListener::StopTracking() {
  tracked_ = nullptr;
  GetTransform().SetLocalPosition({});
  GetTransform().SetLocalRotation({});
}

void GlobalAudioListener::OnLateUpdate() {
  // With the camera gone or inactive, the last position and rotation stay.
  if (!tracked_ || !tracked_->Object().ActiveInHierarchy()) return;
  GetTransform().SetRotation(tracked_->Rotation());
  GetTransform().SetPosition(tracked_->Position() + tracked_->Rotation() * offset_);
}
