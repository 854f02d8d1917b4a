#pragma once

#include <utility>

#include "engine/language/Random.h"

namespace CollectionUtils {

/// Puts a list into a random order.
template <class List>
void Shuffle(List& list) {
  for (int n = static_cast<int>(list.size()); n > 1; --n) {
    std::swap(list[n - 1], list[Random::Range(0, n)]);
  }
}

}  // namespace CollectionUtils
