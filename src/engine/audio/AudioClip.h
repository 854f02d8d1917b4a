#pragma once

#include "engine/audio/VoiceMixer.h"
#include "engine/content/Asset.h"

/// A sound or a piece of music: a file in content/sounds.
class AudioClip : public Asset {
 public:
  explicit AudioClip(std::shared_ptr<const VoiceMixer::Samples> samples)
      : samples(std::move(samples)) {}

  const std::shared_ptr<const VoiceMixer::Samples> samples;

  /// In seconds.
  float Length() const { return float(samples->size()) / 2 / VoiceMixer::kRate; }
};
