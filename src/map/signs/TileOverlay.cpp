/*
 * Drives an overlay's refreshes and its visibility. SetUp and OnEnable may come in either order,
 * since both end in RefreshTile, which does nothing until there is a tile. Show switches the
 * canvas and has the stack above the tile placed anew.
 */
#include "map/signs/TileOverlay.h"

#include "core/CoroutineUtils.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "map/signs/TileOverlayManager.h"

MEMBERS(TileOverlay, RefreshRate, height, inPreview)

void TileOverlay::SetUp(const Ref<::Tile>& tile) {
  tile_ = tile;
  RefreshTile();
}

void TileOverlay::RefreshTile() {
  if (tile_) Refresh();
}

void TileOverlay::OnEnable() {
  BaseHookRuns<TileOverlay, "OnEnable">();
  RefreshTile();
  if (RefreshRate > 0) StartTask(Every(RefreshRate, [this] { RefreshTile(); }));
}

void TileOverlay::Show(bool isShown) {
  // Refresh may call this every time: without a change the stack isn't arranged again.
  if (std::exchange(isShown_, isShown) == isShown) return;
  if (const Handle<Canvas> canvas = Object().Get<Canvas>()) canvas->SetEnabled(isShown);
  if (height > 0) TileOverlayManager::Arrange(*GetTransform().Parent());
}
