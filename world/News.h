#pragma once

#include <atomic>
#include <string_view>

/// When clients hear what has changed. As a rule that is before their request is acknowledged,
/// which no server promises.
struct News {
  /// All news come so many milliseconds late, and so after the acknowledgement. Each program of
  /// this world begins with what NEWS_DELAY says in its environment.
  static std::atomic<int> delay;
  /// Clients rely on having this answer before their request is acknowledged: it is never late.
  static bool ComesFirst(std::string_view message);
};
