/*
 * Starts voices on the audio device and keeps track of them by the frame's clock. The clip's place
 * is not read back from its voice: `begun_` is the time at which it would have been at its
 * beginning, and position and end follow from that. The source shares its voices with the mixer
 * and steers them through their atomic fields. Whatever moves the clip's time has to keep `begun_`
 * and the voice in step.
 */
#include "engine/audio/AudioSource.h"

#include <cmath>

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"

MEMBERS(AudioSource, clip, volume, loops, muted, playsOnEnable, reach, Play, Stop, IsPlaying)

void AudioSource::OnEnable() {
  if (playsOnEnable) Play();
}

void AudioSource::OnLateUpdate() {
  if (reach > 0 && IsPlaying()) SetLoudness();
}

void AudioSource::Play() {
  if (!*clip || !ActiveAndEnabled()) return;
  // Taken before StopClip, which sets `start_` back to 0.
  float from = start_;
  StopClip();
  // Started at 2 seconds into the clip, it counts as begun 2 seconds ago.
  begun_ = Clock::RealTime() - from;
  started_ = true;
  own_ = Begin(**clip, 1, from, loops);
}

void AudioSource::PlayOnce(Handle<AudioClip> sound, float volumeFactor) {
  if (!sound || !ActiveAndEnabled()) return;
  // Sounds that have ended are dropped here, so the list doesn't grow with each new one.
  std::erase_if(once_, [](const Sound& other) { return other.ends <= Clock::RealTime(); });
  once_.push_back(Begin(*sound, volumeFactor, 0, false));
}

AudioSource::Sound AudioSource::Begin(const AudioClip& sound, float volumeFactor, float from,
                                      bool again) const {
  Sound begun{std::make_shared<VoiceMixer::Voice>(), volumeFactor,
              Clock::RealTime() + sound.Length()};
  begun.voice->samples = sound.samples;
  // Whole moments first, then two samples for each: 0.5 seconds give 22050 * 2 = 44100. The index
  // stays even, or left and right would change places.
  begun.voice->next = std::size_t(from * VoiceMixer::kRate) * 2;
  begun.voice->loops = again;
  SetLoudness(begun);
  // Comes last, because from here on the device's thread reads the voice and moves `next`.
  AudioDevice::Play(begun.voice);
  return begun;
}

void AudioSource::Stop() {
  StopClip();
  for (const Sound& sound : once_) sound.voice->stopped = true;
  once_.clear();
}

void AudioSource::StopClip() {
  if (own_.voice) own_.voice->stopped = true;
  own_ = {};
  started_ = false;
  start_ = 0;
}

double AudioSource::ClipTime() const { return Clock::RealTime() - begun_; }

bool AudioSource::ClipPlays() const {
  return started_ && *clip && (loops || ClipTime() < clip->get()->Length());
}

bool AudioSource::IsPlaying() const {
  return ClipPlays() || std::any_of(once_.begin(), once_.end(), [](const Sound& sound) {
           return sound.ends > Clock::RealTime();
         });
}

float AudioSource::Position() const {
  return ClipPlays() ? float(std::fmod(ClipTime(), clip->get()->Length())) : start_;
}

void AudioSource::SetPosition(float seconds) {
  if (!*clip) return;
  bool plays = ClipPlays();
  // A place outside the clip means its beginning.
  start_ = seconds > 0 && seconds < clip->get()->Length() ? seconds : 0;
  // Play starts a new voice from `start_`. If the clip isn't playing, the place waits for the next
  // Play.
  if (plays) Play();
}

void AudioSource::OnChanged(const void* property) {
  if (property == &clip) {
    StopClip();
  } else if (property == &loops && started_ && *clip) {
    float length = clip->get()->Length();
    if (loops && ClipTime() >= length) return StopClip();  // it had ended
    // Drops the rounds already played. A clip of 4 seconds that has looped for 10 is at 2, so once
    // it no longer loops it ends in 2 seconds; otherwise it would count as over at once.
    begun_ = Clock::RealTime() - std::fmod(ClipTime(), length);
    own_.voice->loops = loops;
  } else {
    SetLoudness();
  }
}

void AudioSource::SetLoudness() const {
  if (own_.voice) SetLoudness(own_);
  for (const Sound& sound : once_) SetLoudness(sound);
}

void AudioSource::SetLoudness(const Sound& sound) const {
  Vector2 loudness{1, 1};
  if (reach > 0) loudness = AudioListener::Hear(GetTransform().Position(), reach);
  loudness *= muted ? 0 : volume * sound.volumeFactor;
  sound.voice->left = loudness.x;
  sound.voice->right = loudness.y;
}
