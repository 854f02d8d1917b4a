#pragma once

#include <vector>

#include "model/map/Tile.h"

/// Free tile records. It fills over the first frames, so that none of them is long.
class MapTilePool : public Trackable {
 public:
  MapTilePool(int startSize, int growSize);

  Ref<Tile> AllocateItem();
  /// The record must have been reset.
  void ReleaseItem(Ref<Tile> tile) { free_.push_back(std::move(tile)); }
  void GrowPool(int count);
  int FreeCount() const { return int(free_.size()); }

 private:
  void FillStep();

  std::vector<Ref<Tile>> free_;
  int growSize_;
  int toFill_, perStep_;
};
