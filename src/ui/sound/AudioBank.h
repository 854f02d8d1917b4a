#pragma once

#include <map>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/world/Listed.h"

/// The sounds of a scene or a monster, each under the name of its cue. AudioManager finds them for
/// as long as the bank is enabled.
class AudioBank : public Listed<AudioBank> {
 public:
  /// Which of several clips is next.
  enum class CueMode { RandomNoRepeats, Random, Iterate };

  struct AudioCue {
    std::vector<Handle<AudioClip>> clips;
    CueMode mode{};

    /// Missing where there are none.
    Handle<AudioClip> SelectClipToPlay();

   private:
    int lastClipIndex_ = -1;
  };
  std::map<std::string, AudioCue> audioCues;
  /// Part of all names, where one bank of many has its own sounds for the same cues.
  std::string cueSuffix;

  Handle<AudioClip> GetClip(std::int32_t id);

 protected:
  void OnCreate() override;

 private:
  std::map<std::int32_t, AudioCue*> byId_;
};
