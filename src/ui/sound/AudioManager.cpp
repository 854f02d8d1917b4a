/*
 * Plays clips by a number made from the cue's name: the enabled banks are searched for it, then
 * the first voice that isn't playing takes it. Loops are remembered by name so that StopFX can
 * free their voices. Volume and mute are kept apart, saved through the property store and applied
 * to the voices at each change. Widgets that are used play buttonSound unless they carry an
 * AudioButtonHandler.
 */
#include "ui/sound/AudioManager.h"

#include <algorithm>

#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Selectable.h"
#include "saving/PropertyStore.h"
#include "ui/sound/AudioBank.h"
#include "ui/sound/AudioButtonHandler.h"

MEMBERS(AudioManager, voices, buttonSound)

namespace {

constexpr std::string_view kVolume = "audio_volume", kMuted = "audio_muted";

Handle<AudioClip> FindClip(std::int32_t id) {
  for (AudioBank* bank : AudioBank::All()) {
    // The first bank with a clip for this number wins.
    if (Handle<AudioClip> clip = bank->GetClip(id)) return clip;
  }
  return {};
}

}  // namespace

bool AudioManager::PlayFX(std::string_view name) { return PlayFX(CRCUtils::GenerateInt(name)); }

bool AudioManager::PlayFX(std::int32_t id) {
  const Handle<AudioClip> clip = Instance ? FindClip(id) : nullptr;
  if (!clip) return false;
  // The result is true even with no voice free: it says whether the sound was found, not whether
  // it is heard.
  if (Handle<AudioSource> voice = Instance->GetAvailableVoice()) voice->PlayOnce(clip);
  return true;
}

bool AudioManager::PlayFXLooped(const std::string& name) {
  const Handle<AudioClip> clip = Instance ? FindClip(CRCUtils::GenerateInt(name)) : nullptr;
  if (!clip) return false;
  Handle<AudioSource> voice = Instance->GetAvailableVoice();
  if (!voice) return true;
  voice->clip = clip;
  voice->loops = true;
  voice->Play();
  // A name started twice has two entries here; StopFX takes out one for each call.
  Instance->looping_.emplace(name, voice);
  return true;
}

void AudioManager::StopFX(const std::string& name) {
  if (!Instance) return;
  auto found = Instance->looping_.extract(name);
  if (found.empty() || !found.mapped()) return;
  AudioSource& voice = *found.mapped();
  voice.Stop();
  voice.clip = nullptr;
  // Cleared because PlayFX doesn't set it when it takes this voice next.
  voice.loops = false;
}

Handle<AudioSource> AudioManager::GetAvailableVoice() const {
  auto free = std::ranges::find_if(
      voices, [](const Handle<AudioSource>& voice) { return voice && !voice->IsPlaying(); });
  return free == voices.end() ? nullptr : *free;
}

void AudioManager::SetGlobalAudioVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
  UpdatePlayingSoundsVolume();
}

void AudioManager::SetAudioVolumeMuted(bool muted) {
  muted_ = muted;
  UpdatePlayingSoundsVolume();
}

void AudioManager::UpdatePlayingSoundsVolume() {
  for (const Handle<AudioSource>& voice : voices) {
    if (voice) voice->volume = GlobalAudioVolume();
  }
  VolumeChanged();
}

void AudioManager::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  PropertyStore::AddSaveHandler({this, &AudioManager::Save});
  PropertyStore::AddLoadHandler({this, &AudioManager::Load});
  Selectable::Used += {this, &AudioManager::OnUsed};
}

void AudioManager::OnUsed(const Selectable& widget) {
  if (!widget.Object().Get<AudioButtonHandler>()) PlayFX(buttonSound);
}

void AudioManager::Save(PropertyList& list) const {
  list.AddProperty(kVolume, volume_);
  list.AddProperty(kMuted, muted_);
}

void AudioManager::Load(const PropertyList& list, bool) {
  // Read first, since the fallback for the mute depends on it: a volume of 0 without a mute entry
  // loads as muted, 0.4 doesn't.
  volume_ = list.AsFloat(kVolume, volume_);
  // Older files have the volume alone.
  muted_ = list.AsBool(kMuted, volume_ == 0);
  UpdatePlayingSoundsVolume();
}
