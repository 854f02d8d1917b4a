#pragma once

#include <string>

#include "engine/audio/VoiceMixer.h"

/// What the player hears sounds on. It is opened when it is first needed; where there is none, all
/// goes on unheard.
class AudioDevice {
 public:
  static void Play(std::shared_ptr<VoiceMixer::Voice> voice);
  /// Throws a std::runtime_error for what is no sound; the name serves the error.
  static std::shared_ptr<const VoiceMixer::Samples> Decode(std::string_view bytes,
                                                           const std::string& name);
};
