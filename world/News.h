#pragma once

#include <atomic>
#include <chrono>
#include <string_view>

/// When clients hear what has changed. As a rule that is before their request is acknowledged,
/// which no server promises.
struct News {
  /// All news come so many milliseconds late, and so after the acknowledgement. Each program of
  /// this world begins with what NEWS_DELAY says in its environment.
  static std::atomic<int> delay;
  /// Some are late and will come soon: in tests little time passes meanwhile.
  static bool AreOnTheirWay() { return std::chrono::steady_clock::now() < arrival.load(); }
  static inline std::atomic<std::chrono::steady_clock::time_point> arrival;
  /// Clients rely on having this answer before their request is acknowledged: it is never late.
  static bool ComesFirst(std::string_view message);
};
