// Components by which scenes, animations and figures make themselves heard.
#include <strings.h>

#include "engine/animation/SkeletalAnimation.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/sound/AudioButtonHandler.h"
#include "ui/sound/AudioManager.h"

MEMBERS(AudioButtonHandler, AudioClipName)

namespace {

/// A monster's own sound of that name, "hitOrc", or the one that all share.
void PlayOf(const std::string& monsterType, const std::string& name) {
  if (!AudioManager::PlayFX(name + monsterType)) AudioManager::PlayFX(name);
}

/// For the events of animations and widgets.
class AudioFX : public Component {
 public:
  std::string monsterType;

  void PlayClip(const std::string& name) { PlayOf(monsterType, name); }
};
MEMBERS(AudioFX, monsterType, PlayClip)

/// Plays a sound as soon as its bank is there.
class AudioTriggered : public Component {
 public:
  std::string audioClipName;
  bool triggerOnEnable = false, looped = false;

  void PlayAudio() {
    StopAudio();
    StartTask(Play());
  }
  void StopAudio() {
    StopAllTasks();
    if (std::exchange(loops_, false)) AudioManager::StopFX(audioClipName);
  }

 protected:
  void OnEnable() override {
    if (triggerOnEnable) PlayAudio();
  }
  void OnDisable() override {
    if (looped) StopAudio();
  }

 private:
  Task Play() {
    while (!(looped ? AudioManager::PlayFXLooped(audioClipName)
                    : AudioManager::PlayFX(audioClipName))) {
      co_await NextFrame();
    }
    loops_ = looped;
  }

  bool loops_ = false;
};
MEMBERS(AudioTriggered, audioClipName, triggerOnEnable, looped, PlayAudio, StopAudio)

/// Plays what the figure's animation names, "SFX:hit".
class AudioAnimHandler : public Component {
 public:
  std::string monsterType;

 protected:
  void OnEnable() override {
    Listen(Object().Get<SkeletalAnimation>()->Happened, &AudioAnimHandler::OnAnimEvent);
  }

 private:
  void OnAnimEvent(const std::string& name) {
    const std::size_t colon = name.find(':');
    if (colon == name.npos || strcasecmp(name.substr(0, colon).c_str(), "SFX") != 0) return;
    PlayOf(monsterType, name.substr(colon + 1));
  }
};
MEMBERS(AudioAnimHandler, monsterType)

/// Plays a figure's own clips on the audio source beside it: { "SfxGruntDie": "orc/die" }. That one
/// needs a SceneSound.
class MonsterAudioLinks : public Component {
 public:
  std::map<std::string, Handle<AudioClip>> clips;

 protected:
  void OnEnable() override {
    Listen(Object().Get<SkeletalAnimation>()->Happened, [this](const std::string& name) {
      auto clip = clips.find(name);
      if (clip != clips.end()) Object().Get<AudioSource>()->PlayOnce(clip->second);
    });
  }
};
MEMBERS(MonsterAudioLinks, clips)

}  // namespace
