/*
 * Adds the playing voices into the device's buffer and drops those that have ended. Start and Mix
 * run on different threads and share the list under the lock, while a voice's loudness, looping
 * and stopping are atomic and change without it.
 */
#include "engine/audio/VoiceMixer.h"

void VoiceMixer::Start(std::shared_ptr<Voice> voice) {
  // Begins at full loudness instead of rising from silence.
  voice->heardLeft = voice->left;
  voice->heardRight = voice->right;
  std::lock_guard lock(mutex_);
  voices_.push_back(std::move(voice));
}

void VoiceMixer::Mix(std::span<float> to) {
  std::lock_guard lock(mutex_);
  std::erase_if(voices_, [&](const std::shared_ptr<Voice>& voice) { return !Add(*voice, to); });
}

/// Answers whether there is more of it. A new loudness is reached little by little: jumps crackle.
bool VoiceMixer::Add(Voice& voice, std::span<float> to) {
  float steps = float(to.size()) / 2;
  // Read once, so that a voice is dropped only after a block in which it has faded to 0.
  const bool stopped = voice.stopped;
  float towardsLeft = (voice.left * !stopped - voice.heardLeft) / steps;
  float towardsRight = (voice.right * !stopped - voice.heardRight) / steps;
  const Samples& samples = *voice.samples;
  for (std::size_t i = 0; i + 1 < to.size(); i += 2) {
    if (voice.next + 1 >= samples.size()) {
      // Fewer than two samples can't fill one moment, and looping them would read past the end.
      if (!voice.loops || samples.size() < 2) return false;
      voice.next = 0;
    }
    voice.heardLeft += towardsLeft;
    voice.heardRight += towardsRight;
    to[i] += samples[voice.next++] * voice.heardLeft;
    to[i + 1] += samples[voice.next++] * voice.heardRight;
  }
  return !stopped;
}
