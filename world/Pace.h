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
  /// Milliseconds or seconds, below 0 where it is over. What takes any time takes at least 1 of
  /// them.
  static std::int64_t Of(std::int64_t duration);
  /// Milliseconds: whoever turns round at the gate is seen coming home, too. A way out is always
  /// longer, and lasts as long as clients reckon with the speed that they are told.
  static std::int64_t ShortestMarch() { return Of(10'000); }
  static void Apply(Server::UpdateGameDefinitions& definitions);
};
