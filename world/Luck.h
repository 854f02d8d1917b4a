#pragma once

#include <atomic>
#include <optional>
#include <vector>

/// Decides what comes true where pages tell a chance.
struct Luck {
  /// Whether something happens that does so in this part of all cases.
  static bool Favours(double chance) { return chance >= 1 || Draw() < chance; }
  /// The place of one of them: each has its part of the chances.
  static std::size_t Pick(const std::vector<double>& parts);

  /// A test decides by it what is drawn from now on: 0 for the best luck, 1 for the worst.
  static inline std::atomic<std::optional<float>> drawn;

 private:
  static double Draw();
};
