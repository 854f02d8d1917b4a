#pragma once

#include <atomic>

#include "protocol/Definitions.h"

/// One factor for how long everything takes: building, research, crafting, producing, marching,
/// protection. It goes for worlds that begin from then on, and for the client too, since the
/// definitions that it gets are those of the shorter times.
class Pace {
 public:
  /// Of the time that the tables say. Tests that want to see things finish set a small one.
  static inline std::atomic<double> factor = 1;
  /// Milliseconds: whoever turns round at the gate is seen coming home, too.
  static constexpr std::int64_t kShortestMarch = 10'000;

  /// Milliseconds or seconds, below 0 where it is over. What takes any time takes at least 1 of
  /// them.
  static std::int64_t Of(std::int64_t duration);
  static void Apply(Server::UpdateGameDefinitions& definitions);
};
