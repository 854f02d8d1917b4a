#pragma once

#include <map>

#include "core/MonoSingleton.h"
#include "engine/audio/AudioSource.h"
#include "saving/PropertyList.h"

enum class GuiPageIdentifier : std::int32_t;

enum class MusicTags { DefaultTrack, UnderAttack };

/// A piece of music and where it plays. Times are in seconds.
struct MusicTrack {
  std::string trackName;  // in content/sounds
  std::vector<GuiPageIdentifier> scenes;
  std::vector<MusicTags> musicTags;
  std::optional<float> fadeIn, timeBetweenTracks, fadeOut;  // without them, those of MusicManager
  bool alwaysPlayFromStart = false;                         // else from where it was last left
};

/// Plays one piece of music at a time: the last one fades out, and after a pause the next fades in.
class MusicManager : public MonoSingleton<MusicManager> {
 public:
  Handle<AudioSource> musicVoice;
  float DefaultFadeOutTime = 1, DefaultTimeBetweenTracks = 1, DefaultFadeInTime = 0.5f;

  /// Does nothing where it plays already, or can't be found.
  void PlayMusicTrack(const MusicTrack& track);
  /// The next one plays at once, and the present one no longer fades.
  void CancelFadeAndStartNewTrackNow();

  /// What is heard: 0 while the music is muted. Setting it keeps it muted.
  float GlobalMusicVolume() const { return muted_ ? 0 : volume_; }
  float UnmutedMusicVolume() const { return volume_; }
  void SetGlobalMusicVolume(float volume);
  bool MusicVolumeMuted() const { return muted_; }
  void SetMusicVolumeMuted(bool muted);

 protected:
  void OnCreate() override;

 private:
  struct Playing {
    Handle<AudioClip> clip;
    MusicTrack track;
  };

  Task TransitionToNextMusicTrack();
  Task Fade(float target, float seconds);
  void SetLevel(float level);
  void Leave();
  void StartNext();
  void Save(PropertyList& list) const;
  void Load(const PropertyList& list, bool isNewFile);

  Playing current_, next_;
  TaskHandle transition_;
  bool fadesOut_ = false;
  float level_ = 0;  // of the fade
  std::map<std::string, float> positions_;

  float volume_ = 1;
  bool muted_ = false;
};
