/*
 * Draws numbers from one generator for each thread, unless drawn fixes them.
 */
#include "world/Luck.h"

#include <numeric>
#include <random>

/// The client's source of chance is for its frames alone.
double Luck::Draw() {
  thread_local std::mt19937 random(std::random_device{}());
  return drawn.load().value_or(std::uniform_real_distribution<float>()(random));
}

// With {1, 0, 3} a draw of 0.5 starts at 2, is 1 after the first part and picks place 2.
std::size_t Luck::Pick(const std::vector<double>& parts) {
  double left = Draw() * std::accumulate(parts.begin(), parts.end(), 0.0);
  std::size_t picked = 0;
  for (std::size_t i = 0; i < parts.size() && left >= 0; ++i) {
    if (parts[i] > 0) picked = i;
    left -= parts[i];
  }
  return picked;
}
