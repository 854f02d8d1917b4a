#pragma once

#include "core/MonoSingleton.h"
#include "engine/objects/Transform.h"

/// The player's ears, which follow a camera.
class GlobalAudioListener : public MonoSingleton<GlobalAudioListener> {
 public:
  /// Stands `offset` away from it, in the camera's own directions.
  void Track(Handle<Transform> camera, Vector3 offset);
  void UpdateOffset(Vector3 offset) { offset_ = offset; }
  void StopTracking();

 protected:
  void OnLateUpdate() override;

 private:
  Handle<Transform> tracked_;
  Vector3 offset_;
};
