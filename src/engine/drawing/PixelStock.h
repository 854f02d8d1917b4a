#pragma once

#include <future>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/drawing/PaintTarget.h"

/// The late pixels that a target works with: made before it shows a frame that needs them, and let
/// go when none has needed them for a while.
class PixelStock {
 public:
  PixelStock() = default;
  ~PixelStock();
  PixelStock(const PixelStock&) = delete;

  /// Returns when all that the frame needs is there. Throws what was wrong with a picture, which is
  /// transparent from then on.
  void Make(const PaintFrame& frame);
  /// The same beside the frames: false as long as something is still being made. What takes no time
  /// that anybody would notice is waited for.
  bool IsReady(const PaintFrame& frame, const std::function<bool(const Picture&)>& needs);
  /// Keeps what the last frame needed.
  void FreeUnused() { FreeUnusedSince(frame_); }

 private:
  using Wanted = std::vector<std::shared_ptr<LatePixels>>;
  struct Entry {
    std::shared_ptr<LatePixels> pixels;
    std::uint64_t frame = 0;  ///< that needed them last
  };
  Wanted TakeMissing(const PaintFrame& frame, const std::function<bool(const Picture&)>& needs);
  void FreeUnusedSince(std::uint64_t frame);

  std::unordered_map<const LatePixels*, Entry> entries_;
  std::uint64_t frame_ = 0;
  std::future<void> making_;
  int waits_ = 0;  ///< since the last frame that was ready
};
