/*
 * Plays music on a single voice, moving from one track to the next by a task. PlayMusicTrack puts
 * the request into next_, the task fades out and leaves current_, waits, then StartNext makes
 * next_ the current one and it fades in. The voice's volume is the fade's level times the player's
 * volume, so either can change without disturbing the other.
 */
#include "ui/sound/MusicManager.h"

#include <algorithm>

#include "assets/BundleRegistry.h"
#include "engine/content/Assets.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "saving/PropertyStore.h"

MEMBERS(MusicManager, musicVoice, DefaultFadeOutTime, DefaultTimeBetweenTracks, DefaultFadeInTime)

namespace {

constexpr std::string_view kVolume = "music_volume", kMuted = "music_muted";

}  // namespace

void MusicManager::PlayMusicTrack(const MusicTrack& track) {
  const Handle<AudioClip> clip = BundleRegistry::LoadAsset<AudioClip>(
      CRCUtils::GenerateInt(track.trackName), BundleRegistry::Errors::Suppressed);
  if (!clip) return;
  const bool isNew = clip != current_.clip;
  // The current track is accepted again only while it fades out: the new transition then raises it
  // from its present level.
  if (!isNew && !fadesOut_) return;
  next_ = {clip, track};
  if (isNew && fadesOut_) return;  // it follows when the fade ends
  StopAllTasks();
  transition_ = StartTask(TransitionToNextMusicTrack());
}

Task MusicManager::TransitionToNextMusicTrack() {
  const float fadeIn = next_.track.fadeIn.value_or(DefaultFadeInTime);
  // A returning track skips the fade-out and the pause, and so does a start from silence.
  const bool comesBack = std::exchange(fadesOut_, false);
  if (!comesBack && musicVoice->IsPlaying()) {
    fadesOut_ = true;
    co_await Ended(StartTask(Fade(0, next_.track.fadeOut.value_or(DefaultFadeOutTime))));
    Leave();
    co_await Seconds(next_.track.timeBetweenTracks.value_or(DefaultTimeBetweenTracks));
  }
  StartNext();
  co_await Ended(StartTask(Fade(1, fadeIn)));
}

/// A fade that begins part of the way takes that much less time.
Task MusicManager::Fade(float target, float seconds) {
  // Going from 0.4 to 1 with 0.5 seconds takes 0.3. If no time is left, the loop is skipped, so
  // nothing is divided by zero.
  const float from = level_, time = seconds * std::abs(target - from);
  for (float passed = 0; passed < time; passed += Clock::DeltaTime()) {
    SetLevel(from + (target - from) * passed / time);
    co_await NextFrame();
  }
  SetLevel(target);
}

void MusicManager::SetLevel(float level) {
  level_ = level;
  musicVoice->volume = level_ * GlobalMusicVolume();
}

void MusicManager::Leave() {
  const MusicTrack& track = current_.track;
  // The position must be read before the voice stops, and current_ cleared last, since track
  // refers into it. Once cleared, the same track counts as new during the pause.
  positions_[track.trackName] = track.alwaysPlayFromStart ? 0 : musicVoice->Position();
  musicVoice->Stop();
  current_ = {};
  fadesOut_ = false;
}

void MusicManager::StartNext() {
  Playing next = std::exchange(next_, {});
  if (!next.clip || next.clip == current_.clip) return;
  current_ = std::move(next);
  musicVoice->clip = current_.clip;
  // A track that was never left has no entry yet and gets 0.
  musicVoice->SetPosition(positions_[current_.track.trackName]);
  musicVoice->Play();
}

void MusicManager::CancelFadeAndStartNewTrackNow() {
  if (!transition_) return;
  StopAllTasks();
  // Only a fade-out still has a track to leave. In the pause that has been done, and during a
  // fade-in next_ is empty, so just the level jumps to 1.
  if (std::exchange(fadesOut_, false) && next_.clip != current_.clip) Leave();
  StartNext();
  SetLevel(1);
}

void MusicManager::SetGlobalMusicVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
  SetLevel(level_);
}

void MusicManager::SetMusicVolumeMuted(bool muted) {
  muted_ = muted;
  SetLevel(level_);
}

void MusicManager::OnCreate() {
  MonoSingleton::OnCreate();
  // A surplus instance must not register, or it would save and load settings too.
  if (Instance != this) return;
  PropertyStore::AddSaveHandler({this, &MusicManager::Save});
  PropertyStore::AddLoadHandler({this, &MusicManager::Load});
}

void MusicManager::Save(PropertyList& list) const {
  list.AddProperty(kVolume, volume_);
  list.AddProperty(kMuted, muted_);
}

void MusicManager::Load(const PropertyList& list, bool) {
  volume_ = list.AsFloat(kVolume, volume_);
  // The volume is read first because it decides the fallback: without a stored flag, a volume of 0
  // means muted.
  muted_ = list.AsBool(kMuted, volume_ == 0);
  SetLevel(level_);
}
