#pragma once

#include <filesystem>

#include "engine/audio/VoiceMixer.h"

/// What the player hears sounds on. It is opened when it is first needed; where there is none, all
/// goes on unheard.
class AudioDevice {
 public:
  static void Play(std::shared_ptr<VoiceMixer::Voice> voice);
  /// Throws a std::runtime_error for what is no sound.
  static std::shared_ptr<const VoiceMixer::Samples> Decode(const std::filesystem::path& file);
};
