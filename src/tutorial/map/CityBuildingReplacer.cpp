/*
 * Swaps the content of the player's own city tile for a prefab each time that tile is shown, and
 * flushes the map's tiles when it starts and when it is disabled.
 */
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/TileStates.h"
#include "map/land/MapView.h"
#include "model/player/PlayerState.h"
#include "views/tiles/PooledTile.h"
#include "views/tiles/TilePool.h"

namespace {

/// While it is enabled, something else stands on the map in place of the player's city.
class CityBuildingReplacer : public Component {
 public:
  Handle<SceneObject> replacementPrefab;

 protected:
  void OnEnable() override { StartTask(WaitOnPlayerCity()); }
  void OnDisable() override {
    if (MapView::Instance) MapView::Instance->FlushTiles();
  }

 private:
  Task WaitOnPlayerCity() {
    co_await Until([] { return MapView::Instance && PlayerState::me; });
    // Listening comes before the flush, so that tiles shown again because of it already pass
    // through ReplacePlayerCity.
    Listen(MapView::Instance->tiles->Shown, &CityBuildingReplacer::ReplacePlayerCity);
    MapView::Instance->FlushTiles();
  }

  void ReplacePlayerCity(SimpleTileView& view) {
    const Tile& tile = *view.Tile;
    if (tile.BuildingType != Entities::City || tile.OccupiedBy != TileStates::Mine) return;
    TilePool& pool = *TilePool::Instance;
    // The old content goes back to the pool before the view's reference to it is overwritten.
    if (view.Content) pool.GiveBackWhole(*view.Content);
    view.Content = pool.Take(TilePool::Kind::Prefabs, *replacementPrefab, view.GetTransform(), 0);
  }
};
MEMBERS(CityBuildingReplacer, replacementPrefab)

}  // namespace
