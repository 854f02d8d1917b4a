#pragma once

#include <atomic>
#include <cstddef>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/drawing/Colour8.h"

/// Pixels that can be made at any time, and so take memory only while somebody needs them. Any
/// thread may ask for them; whoever lets them go knows that nobody reads them at that moment.
class LatePixels {
 public:
  using Make = std::function<void(Colour8* pixels)>;

  LatePixels(std::size_t count, Make make) : count_(count), make_(std::move(make)) {}

  bool AreThere() const { return areThere_; }
  /// Makes them where they aren't there. When that throws, they are transparent from then on.
  Colour8* Get();
  void LetGo();
  /// Makes and hands them over for good.
  std::vector<Colour8> Take();

 private:
  const std::size_t count_;
  Make make_;
  std::mutex making_;
  std::atomic<bool> areThere_ = false;
  std::vector<Colour8> pixels_;
};
