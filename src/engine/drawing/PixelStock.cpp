/*
 * Has the late pixels of a frame's pictures made, and lets them go when they haven't been needed
 * for some time. Make waits for them; IsReady leaves them to a background task and is asked again
 * until it says true. Both use TakeMissing, which notes in entries_ which frame needed what.
 */
#include "engine/drawing/PixelStock.h"

#include <algorithm>
#include <chrono>
#include <mutex>

#include "engine/drawing/ShareWork.h"

static void MakeAll(const std::vector<std::shared_ptr<LatePixels>>& wanted) {
  std::exception_ptr error;
  std::mutex writing;
  ShareWork(static_cast<int>(wanted.size()), [&](int i) {
    try {
      wanted[static_cast<size_t>(i)]->Get();
    } catch (...) {
      const std::lock_guard lock(writing);
      // The others go on; of several errors the one caught last is thrown.
      error = std::current_exception();
    }
  });
  if (error) std::rethrow_exception(error);
}

PixelStock::~PixelStock() {
  // The task may still be making pixels that the next line lets go.
  if (making_.valid()) making_.wait();
  for (auto& [_, entry] : entries_) entry.pixels->LetGo();
}

PixelStock::Wanted PixelStock::TakeMissing(const PaintFrame& frame,
                                           const std::function<bool(const Picture&)>& needs) {
  constexpr std::uint64_t kKept = 300;
  Wanted missing;
  // The last frame stood until now, however long ago it was painted.
  for (auto& [_, entry] : entries_) {
    // With entries last needed by frame 10, a next frame 1000 makes that 999, so they outlast the
    // limit of 700. Asking again about the same frame changes nothing.
    if (entry.frame == frame_ && frame_ < frame.number) entry.frame = frame.number - 1;
  }
  frame_ = frame.number;
  for (const PaintBatch& batch : frame.batches) {
    if (!batch.picture || !batch.picture->Late() || (needs && !needs(*batch.picture))) continue;
    const std::shared_ptr<LatePixels>& pixels = batch.picture->Late();
    entries_.insert_or_assign(pixels.get(), Entry{pixels, frame_});
    const bool isMissing = !pixels->AreThere();
    if (isMissing && std::ranges::find(missing, pixels) == missing.end()) missing.push_back(pixels);
  }
  // Without the condition the unsigned difference would wrap round in the first frames.
  if (frame_ > kKept) FreeUnusedSince(frame_ - kKept);
  return missing;
}

void PixelStock::Make(const PaintFrame& frame) { MakeAll(TakeMissing(frame, nullptr)); }

bool PixelStock::IsReady(const PaintFrame& frame,
                         const std::function<bool(const Picture&)>& needs) {
  using namespace std::chrono_literals;
  const auto isMade = [&] {
    // Longer each time: what moves on the screen might always need something new.
    if (making_.wait_for(8ms * (waits_ + 1)) != std::future_status::ready) return false;
    // Throws what the task threw, and leaves making_ invalid, so that the next call can start
    // another.
    making_.get();
    return true;
  };
  if (making_.valid() && !isMade()) return ++waits_, false;
  // Looked up only after the earlier task has ended, since this frame may need other pictures than
  // the one that started it.
  if (Wanted missing = TakeMissing(frame, needs); !missing.empty()) {
    making_ = std::async(std::launch::async, [missing = std::move(missing)] { MakeAll(missing); });
    if (!isMade()) return ++waits_, false;
  }
  waits_ = 0;
  return true;
}

void PixelStock::FreeUnusedSince(std::uint64_t frame) {
  std::erase_if(entries_, [&](const auto& entry) {
    if (entry.second.frame >= frame) return false;
    entry.second.pixels->LetGo();
    return true;
  });
}
