#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/sound/AudioManager.h"

namespace {

/// Lets the audio source beside it follow the player's volume, as its scene has made it.
class SceneSound : public Component {
 protected:
  void OnCreate() override { startingVolume_ = Object().Get<AudioSource>()->volume; }
  void OnEnable() override { StartTask(Follow()); }
  void OnDisable() override { StopAllTasks(); }

 private:
  Task Follow() {
    co_await AudioManager::WaitOnInstance();
    Listen(AudioManager::Instance->VolumeChanged, &SceneSound::SetVolume);
    SetVolume();
  }
  void SetVolume() {
    Object().Get<AudioSource>()->volume =
        startingVolume_ * AudioManager::Instance->GlobalAudioVolume();
  }

  float startingVolume_ = 1;
};
MEMBERS(SceneSound)

}  // namespace
