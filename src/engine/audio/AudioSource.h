#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/objects/Component.h"
#include "engine/objects/Property.h"

/// Plays sounds: one clip of its own, and others once beside it. What it tells of them follows the
/// frame's real clock, whether or not there is a device to hear them on.
class AudioSource : public Component {
 public:
  /// Another one ends what is playing.
  Property<Handle<AudioClip>> clip{this};
  Property<float> volume{this, 1};
  Property<bool> loops{this}, muted{this};
  bool playsOnEnable = false;
  /// How far from the listener it can still be heard; 0 makes it sound the same everywhere.
  float reach = 0;

  /// Starts the clip, from the beginning or where SetPosition put it.
  void Play();
  /// Leaves the source's own clip as it is.
  void PlayOnce(Handle<AudioClip> sound, float volumeFactor = 1);
  void Stop();

  bool IsPlaying() const;
  /// Seconds from the beginning of the clip.
  float Position() const;
  void SetPosition(float seconds);

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override { Stop(); }
  void OnChanged(const void* property) override;

 private:
  struct Sound {
    std::shared_ptr<VoiceMixer::Voice> voice;
    float volumeFactor = 1;
    double ends = 0;  // on the real clock
  };
  Sound Begin(const AudioClip& sound, float volumeFactor, float from, bool again) const;
  void SetLoudness(const Sound& sound) const;
  void SetLoudness() const;
  bool ClipPlays() const;
  double ClipTime() const;
  void StopClip();

  Sound own_;  // of the clip
  std::vector<Sound> once_;
  double begun_ = 0;  // when the clip was at its beginning, on the real clock
  bool started_ = false;
  float start_ = 0;  // where the clip begins when it is next played
};
