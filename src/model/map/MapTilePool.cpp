/*
 * Hands out tile records from a stack that is filled ahead of use and grows when it runs dry.
 */
#include "model/map/MapTilePool.h"

#include "core/CoroutineUtils.h"
#include "net/ServerTime.h"

namespace {
constexpr int kFillFrames = 10;
}

MapTilePool::MapTilePool(int startSize, int growSize)
    : growSize_(std::max(1, growSize)), toFill_(startSize), perStep_(startSize / kFillFrames) {
  free_.reserve(std::size_t(startSize));
  if (CoroutineUtils::Instance) FillStep();
}

/// The last step brings what the others have left over.
void MapTilePool::FillStep() {
  // A startSize of 25 gives steps of 2: twelve bring 24 and the thirteenth the last one. Below 10
  // the step is 0, so everything comes at once.
  int count = toFill_ > perStep_ && perStep_ > 0 ? perStep_ : toFill_;
  GrowPool(count);
  toFill_ -= count;
  if (toFill_ > 0) CoroutineUtils::OnNextFrame({this, &MapTilePool::FillStep});
}

Ref<Tile> MapTilePool::AllocateItem() {
  // growSize_ is at least 1, so back() has a record to give.
  if (free_.empty()) GrowPool(growSize_);
  Ref<Tile> tile = std::move(free_.back());
  free_.pop_back();
  return tile;
}

void MapTilePool::GrowPool(int count) {
  const DateTime now = ServerTime::CurrentTime();
  for (int i = 0; i < count; ++i) free_.push_back(New<Tile>(now));
}
