#pragma once

#include <map>

#include "core/MonoSingleton.h"
#include "engine/audio/AudioSource.h"
#include "saving/PropertyList.h"

class Selectable;

/// Plays short sounds by the names of their cues, as loud as the player wants them:
///
///   AudioManager::PlayFX("button_click");
///
/// Each takes a free voice. Where none is free, the sound is left out.
class AudioManager : public MonoSingleton<AudioManager> {
 public:
  std::vector<Handle<AudioSource>> voices;
  /// Of buttons and toggles that have no AudioButtonHandler.
  std::string buttonSound;

  /// False where no enabled bank has the sound, or there is no manager.
  static bool PlayFX(std::string_view name);
  static bool PlayFX(std::int32_t id);
  /// Until StopFX of the same name. One that plays at several places is stopped for each.
  static bool PlayFXLooped(const std::string& name);
  static void StopFX(const std::string& name);

  /// What is heard: 0 while the sounds are muted. Setting it keeps them muted.
  float GlobalAudioVolume() const { return muted_ ? 0 : volume_; }
  float UnmutedAudioVolume() const { return volume_; }
  void SetGlobalAudioVolume(float volume);
  bool AudioVolumeMuted() const { return muted_; }
  void SetAudioVolumeMuted(bool muted);

  /// Volume or mute changed, for sounds that don't play here.
  Event<> VolumeChanged;

 protected:
  void OnCreate() override;

 private:
  void OnUsed(const Selectable& widget);
  Handle<AudioSource> GetAvailableVoice() const;
  void UpdatePlayingSoundsVolume();
  void Save(PropertyList& list) const;
  void Load(const PropertyList& list, bool isNewFile);

  float volume_ = 1;
  bool muted_ = false;
  std::multimap<std::string, Handle<AudioSource>> looping_;
};
