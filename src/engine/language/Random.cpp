/*
 * Steps one 64-bit state by a fixed odd amount and scrambles the result into each draw.
 */
#include "engine/language/Random.h"

#include <random>

#include "engine/values/Global.h"

namespace {

Global<std::uint64_t> state(std::random_device{}());

std::uint64_t Next() {
  std::uint64_t bits = state = state + 0x9E3779B97F4A7C15;
  bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
  bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
  return bits ^ bits >> 31;
}

}  // namespace

// The upper 24 bits fit a float exactly.
float Random::Value() { return static_cast<float>(Next() >> 40) / ((1 << 24) - 1); }

int Random::Range(int least, int end) {
  if (end <= least) return least;
  std::uint64_t count = static_cast<std::uint32_t>(end) - static_cast<std::uint32_t>(least);
  // The shifted product stays below the count: for 0 to 6 the highest draw gives 5.
  return least + static_cast<int>((Next() >> 32) * count >> 32);
}

void Random::Seed(std::uint64_t seed) { state = seed; }
