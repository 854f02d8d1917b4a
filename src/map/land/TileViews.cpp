/*
 * Keeps pooled views for the tiles in sight and a little beyond. Look and Refresh drop views and
 * gather the cells that are missing or out of date; BuildNearest works these off a few at a time.
 * Shown is raised after a view is built, Leaving before it goes back to the pool. The tile
 * container is borrowed, so its owner has to call Clear before destroying it.
 */
#include "map/land/TileViews.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "model/map/TileContainer.h"
#include "model/player/PlayerState.h"
#include "views/tiles/PooledTile.h"
#include "views/tiles/TileSprites.h"

MEMBERS(TileViews)

namespace {

/// So many cells out of sight a view stays: the player may come back.
constexpr int kKept = 4;

// Each maximum lies below its minimum, so loops over it take no step.
constexpr Grid::Region kNowhere(0, -1, 0, -1);

}  // namespace

Handle<SimpleTileView> TileViews::At(IntVector2 cell) const {
  const Entry* entry = views_.Find(cell);
  return entry ? entry->view : nullptr;
}

void TileViews::Look(const TileContainer& tiles, const Grid::Region& area) {
  if (tiles_ != &tiles) Clear();
  tiles_ = &tiles;
  area_ = area;
  Grid::Region kept = area;
  kept.Grow(kKept);
  leaving_.clear();
  for (const auto& [cell, entry] : views_) {
    if (!kept.Contains(cell.x, cell.y)) leaving_.push_back(cell);
  }
  // Removed in a second pass, because Remove changes views_, which the loop above walks through.
  for (const IntVector2 cell : leaving_) Remove(cell);
  Gather();
}

void TileViews::Refresh(const Grid::Region& changed) {
  leaving_.clear();
  for (auto& [cell, entry] : views_) {
    if (!changed.Contains(cell.x, cell.y)) continue;
    const Ref<Tile>& tile = tiles_->GetTile(cell.x, cell.y);
    if (!tile) {
      leaving_.push_back(cell);
    } else if (Tile::AreTilesDifferent(*entry.view->Tile, *tile)) {
      // The old view stays visible until BuildNearest reaches it. Outside area_ it stays marked
      // until a Look brings it into sight.
      entry.isUpToDate = false;
    }
  }
  for (const IntVector2 cell : leaving_) Remove(cell);
  Gather();
}

void TileViews::Clear() {
  leaving_.clear();
  for (const auto& [cell, entry] : views_) leaving_.push_back(cell);
  for (const IntVector2 cell : leaving_) Remove(cell);
  waiting_.clear();
  tiles_ = nullptr;  // they may be gone before others come
  area_ = kNowhere;
}

/// All in sight that is missing or out of date.
void TileViews::Gather() {
  waiting_.clear();
  for (int x = area_.xMin; x <= area_.xMax; ++x) {
    for (int y = area_.yMin; y <= area_.yMax; ++y) {
      const Entry* entry = views_.Find({x, y});
      const bool waits = entry ? !entry->isUpToDate : bool(tiles_->GetTile(x, y));
      if (waits) waiting_.push_back({x, y});
    }
  }
  const IntVector2 middle{(area_.xMin + area_.xMax) / 2, (area_.yMin + area_.yMax) / 2};
  // The farthest come first, so that pop_back takes the nearest. The larger offset counts: 3
  // across and 1 up is a distance of 3.
  std::ranges::sort(waiting_, std::greater(), [&](IntVector2 cell) {
    return std::max(std::abs(cell.x - middle.x), std::abs(cell.y - middle.y));
  });
}

void TileViews::BuildNearest(int most) {
  for (; most > 0 && !waiting_.empty(); --most) {
    const IntVector2 cell = waiting_.back();
    waiting_.pop_back();
    if (const Ref<Tile>& tile = tiles_->GetTile(cell.x, cell.y)) Build(cell, *tile);
  }
}

void TileViews::Build(IntVector2 cell, Tile& tile) {
  Entry& entry = views_[cell];
  if (!entry.view) {
    const Vector3 place = Grid::GridReferenceToPosition(cell.x, cell.y);
    entry.view = TilePool::Instance->GetSimpleTileView(
        GetTransform(), place, MapView::Instance->mapCamera->GetTransform().Rotation());
  }
  // Set before dressing, so a tile that fails there isn't gathered again until it changes or its
  // view is removed.
  entry.isUpToDate = true;
  tile.ForceRefresh = false;
  PlayerState::GetPlayer(tile.PlayerId, true);  // once he is known, his land has its border
  const Handle<SimpleTileView> view = entry.view;
  view->Tile->Copy(tile);
  Guarded([&] { return Format("Exception occured creating tile {0}", ToText(cell)); },
          [&] { Dress(*view, tile); });
  Shown(*view);
}

void TileViews::Dress(SimpleTileView& view, const Tile& tile) {
  // Content is emptied first, so the view doesn't hold on to what the pool has back if spawning
  // fails.
  if (const Handle<SceneObject> former = std::exchange(view.Content, {})) {
    TilePool::Instance->GiveBackWhole(*former);
  }
  view.Content = TileSprites::SpawnTileTopping(
      tile, view.GetTransform(), TileSprites::IsHighlighted(tile), TilePool::Parts::Standing);
}

void TileViews::Remove(IntVector2 cell) {
  const Handle<SimpleTileView> view = At(cell);
  // The handle is taken before the entry goes, and the entry goes before Leaving, so a listener
  // that calls At for this cell gets null.
  views_.Remove(cell);
  if (!view) return;
  Leaving(*view);
  TilePool::Instance->DisposeOfTileView(*view);
}
