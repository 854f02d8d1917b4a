#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

/// Adds up the sounds that are playing. The sound device takes the result on a thread of its own,
/// while the frame's thread starts, changes and stops the voices.
class VoiceMixer {
 public:
  static constexpr int kRate = 44100;
  /// Left and right in turns, kRate of each a second.
  using Samples = std::vector<float>;

  struct Voice {
    std::shared_ptr<const Samples> samples;
    std::size_t next = 0;  // sample to be heard; for the device's thread once it plays
    float heardLeft = 0, heardRight = 0;
    std::atomic<float> left = 1, right = 1;
    std::atomic<bool> loops = false, stopped = false;
  };

  void Start(std::shared_ptr<Voice> voice);
  /// Adds the next moment of every voice.
  void Mix(std::span<float> to);

 private:
  static bool Add(Voice& voice, std::span<float> to);

  std::mutex mutex_;
  std::vector<std::shared_ptr<Voice>> voices_;
};
