/*
 * Maps the number of each cue's full name to the cue, then picks one of its clips by the cue's
 * mode.
 */
#include "ui/sound/AudioBank.h"

#include "engine/language/CRCUtils.h"
#include "engine/language/Random.h"
#include "engine/objects/Members.h"

using AudioCue = AudioBank::AudioCue;
using CueMode = AudioBank::CueMode;

MEMBERS(AudioBank, audioCues, cueSuffix)
MEMBERS(AudioCue, clips, mode)
ENUM_MEMBERS(CueMode, RandomNoRepeats, Random, Iterate)

void AudioBank::OnCreate() {
  // The pointers stay valid because a std::map doesn't move its entries.
  for (auto& [name, cue] : audioCues) byId_[CRCUtils::GenerateInt(name + cueSuffix)] = &cue;
}

Handle<AudioClip> AudioBank::GetClip(std::int32_t id) {
  auto cue = byId_.find(id);
  return cue == byId_.end() ? nullptr : cue->second->SelectClipToPlay();
}

Handle<AudioClip> AudioCue::SelectClipToPlay() {
  const int count = static_cast<int>(clips.size());
  if (count == 0) return {};
  auto next = [&] {
    if (count == 1) return 0;
    if (mode == CueMode::Iterate) return (lastClipIndex_ + 1) % count;
    if (mode == CueMode::Random) return Random::Range(0, count);
    // Before the first pick there is none to avoid. Later, after index 2 of 4, a step of 1 to 3
    // gives 3, 0 or 1.
    if (lastClipIndex_ < 0) return count == 2 ? 1 : Random::Range(0, count);
    // Any but the last one.
    return (lastClipIndex_ + Random::Range(1, count)) % count;
  };
  lastClipIndex_ = next();
  return clips[std::size_t(lastClipIndex_)];
}
