/*
 * Hands out the numbers through one shared counter; the jthreads are declared after it, so leaving
 * the function joins them before it goes.
 */
#include "engine/drawing/ShareWork.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

void ShareWork(int count, const std::function<void(int)>& work) {
  std::atomic<int> next = 0;
  const auto takePart = [&] {
    for (int i; (i = next++) < count;) work(i);
  };
  const int processors = static_cast<int>(std::thread::hardware_concurrency());
  std::vector<std::jthread> helpers;
  for (int i = 1; i < std::min(count, processors); ++i) helpers.emplace_back(takePart);
  takePart();
}
