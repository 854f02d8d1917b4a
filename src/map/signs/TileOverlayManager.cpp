/*
 * Hands out overlays to the views of tiles and stacks those that have a height. Events about
 * bases, alliances, players and the selection don't touch overlays themselves; they queue tiles
 * with the map, which has SetUp as its callback. SetUp asks each template whether it is meant for
 * the tile, then takes a copy from the pool, keeps the one that hangs there or gives it back.
 * Arrange places the stack, and overlays call it too when they appear or vanish.
 */
#include "map/signs/TileOverlayManager.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "map/signs/TileOverlay.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/BaseState.h"
#include "model/player/PlayerState.h"
#include "views/tiles/PooledTile.h"
#include "views/tiles/TilePool.h"

MEMBERS(TileOverlayManager, overlays)

namespace {

/// A page's unit in the world: a tile is 160 of them wide.
constexpr float kUnit = 0.032f;
/// Where the lowest of those that stand one over the other does, in these units.
constexpr float kOverLand = 40, kOverBuildings = 110;

// Finds the view's copy of a template among its children, or gives an empty handle. It compares
// the object copied from, not the class, so two templates of one class stay apart.
Handle<TileOverlay> Find(const SimpleTileView& view, const TileOverlay& prefab) {
  const Transform& parent = view.GetTransform();
  for (int i = 0; i < parent.ChildCount(); ++i) {
    const SceneObject& child = parent.Child(i).Object();
    const Handle<PooledPart> mark = child.Get<PooledPart>();
    if (mark && mark->copyOf.get() == &prefab.Object()) return child.Get<TileOverlay>();
  }
  return {};
}

}  // namespace

void TileOverlayManager::OnCreate() {
  MonoSingleton::OnCreate();
  // What a tile shows can depend on whether it is chosen, so both the tile chosen and the one left
  // are queued.
  const auto refresh = [](const Tile& tile) { MapView::Instance->QueueOverlays({tile.X, tile.Y}); };
  TileSelection::_onTileSelected += {this, refresh};
  TileSelection::_onTileDeselected += {this, refresh};  // also as the map closes
}

void TileOverlayManager::OnEnable() {
  MapView& map = *MapView::Instance;
  // The callback is in place before RefreshBases below queues the first tiles.
  map.SetUpOverlays = {this, &TileOverlayManager::SetUp};
  Listen(PlayerState::_onUpdateMe, &TileOverlayManager::RefreshBases);
  Listen(BaseState::_onUpdateBaseStates, &TileOverlayManager::RefreshBases);
  Listen(AllianceState::OnPlayerAllianceUpdated, &TileOverlayManager::RefreshBases);
  Listen(PlayerState::_onPlayersUpdated, &TileOverlayManager::RefreshNewPlayersLand);
  RefreshBases();
}

void TileOverlayManager::RefreshBases() {
  RefreshTiles([](const Tile& tile) { return bool(tile.TileBase); });
}

/// Often the land is there before its owner is known.
void TileOverlayManager::RefreshNewPlayersLand() {
  // This covers the start of protection. Its end is noticed by ProtectionIcon, which queues its
  // own tile.
  RefreshTiles([](const Tile& tile) {
    const Ref<Player> owner = PlayerState::GetPlayer(tile.PlayerId, false);
    return owner && owner->IsUnderNewPlayerProtection;
  });
}

// The test is a plain function pointer, so a lambda passed here can't capture anything.
void TileOverlayManager::RefreshTiles(bool (*isMeant)(const Tile&)) {
  MapView& map = *MapView::Instance;
  const Grid::Region area = map.VisibleArea();
  // Both bounds belong to the area: from 3 to 5 makes three columns.
  for (int x = area.xMin; x <= area.xMax; ++x) {
    for (int y = area.yMin; y <= area.yMax; ++y) {
      const Handle<SimpleTileView> view = map.tiles->At({x, y});
      if (view && isMeant(*view->Tile)) map.QueueOverlays({x, y});
    }
  }
}

bool TileOverlayManager::SetUp(SimpleTileView& view) {
  constexpr int kReady = 8;  // of each kind, from the beginning
  TilePool& pool = *TilePool::Instance;
  const bool isPreview = MapView::Instance->BookmarkPreview();
  const Tile& tile = *view.Tile;
  // Of the nine tiles of a large building, the one in the middle tells.
  const bool isEdge = tile.IsLargeBuilding && tile.LargeBuildingCenter != tile.Location;
  bool hasAny = false;
  for (const Handle<TileOverlay>& prefab : overlays) {
    Handle<TileOverlay> overlay = Find(view, *prefab);
    // The template is asked, and it has no tile of its own, so IsMeantFor must judge by its
    // argument and not call Tile().
    if (isEdge || (isPreview && !prefab->inPreview) || !prefab->IsMeantFor(tile)) {
      if (overlay) pool.GiveBack(overlay->Object());
      continue;
    }
    if (!overlay) {
      overlay = pool.Take(TilePool::Kind::Overlays, prefab->Object(), view.GetTransform(), kReady)
                    .Get<TileOverlay>();
    }
    // A copy that was kept is set up again too, so that it follows the tile which the view has
    // now.
    overlay->SetUp(view.Tile);
    hasAny = true;
  }
  // Show may have arranged the stack during the loop, when some copies were still to come or go.
  // This last pass sees them all.
  if (hasAny) Arrange(view.GetTransform());
  return hasAny;
}

void TileOverlayManager::Arrange(Transform& parent) {
  const Handle<SimpleTileView> view = parent.Object().Get<SimpleTileView>();
  // Show passes whatever the overlay hangs below, which need not be a tile's view.
  if (!view || !Instance) return;
  const bool isBare = view->Tile->BuildingType == Entities::None;
  float top = isBare ? kOverLand : kOverBuildings;
  for (const Handle<TileOverlay>& prefab : Instance->overlays) {
    const Handle<TileOverlay> overlay = prefab->height > 0 ? Find(*view, *prefab) : nullptr;
    if (!overlay || !overlay->IsShown()) continue;
    // The position is the overlay's middle, hence half its height. On bare land, heights of 20 and
    // 30 put the first at 40 + 10 = 50 units, or 1.6 in the world, and the next at 60 + 15 = 75,
    // or 2.4. Hidden ones are skipped and leave no gap.
    overlay->GetTransform().SetLocalPosition({0, (top + overlay->height / 2) * kUnit, 0});
    top += overlay->height;
  }
}
