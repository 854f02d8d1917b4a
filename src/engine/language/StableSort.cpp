/*
 * Merges sorted runs of 1, 2, 4 and more indices from the bottom up. Bounds alone steer the loops,
 * so contradictory answers cannot lose an index.
 */
#include "engine/language/StableSort.h"

#include <algorithm>
#include <numeric>

std::vector<std::uint32_t> StableOrder(std::size_t count, void* rules,
                                       bool (*before)(void*, std::uint32_t, std::uint32_t)) {
  std::vector<std::uint32_t> order(count), merged(count);
  std::iota(order.begin(), order.end(), 0);
  for (std::size_t run = 1; run < count; run *= 2) {
    for (std::size_t start = 0; start < count; start += 2 * run) {
      std::size_t middle = std::min(start + run, count), end = std::min(middle + run, count);
      std::size_t left = start, right = middle;
      for (std::size_t to = start; to < end; ++to) {
        // The right one goes first only if it is strictly before the left, which keeps equals in
        // order.
        bool takeRight =
            left == middle || (right < end && before(rules, order[right], order[left]));
        merged[to] = order[takeRight ? right++ : left++];
      }
    }
    order.swap(merged);
  }
  return order;
}
