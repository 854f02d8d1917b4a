// What marks the tiles of the map that the tutorial is about.
#include "engine/objects/Members.h"
#include "map/land/MapView.h"
#include "model/player/PlayerState.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/map/MapTargets.h"

namespace {

/// On the map itself: what hangs on a tile's view goes with it.
SceneObject& Mark(const SceneObject& prefab, IntVector2 cell, Transform& parent) {
  SceneObject& mark = SceneObject::Clone(prefab, parent);
  mark.GetTransform().SetPosition(Grid::GridReferenceToPosition(cell.x, cell.y));
  mark.SetActive(true);
  return mark;
}

/// Marks all of them, one after the other. The marks stay on the map when it is disabled.
class FTUEShowAllAttackableTiles : public Component {
 public:
  Handle<SceneObject> tileIndicator;  ///< a template
  float delayBetweenIndicators = 0.25f;
  bool showLinkedLand = false;  ///< and which land the player could take

 protected:
  void OnEnable() override { StartTask(AddTileIndicators()); }
  void OnDestroy() override { RemoveMarks(); }

 private:
  Task AddTileIndicators() {
    RemoveMarks();
    co_await Until([] { return MapView::Instance && PlayerState::me; });
    MapView::Instance->UpdateCapturableTileView(showLinkedLand);
    FTUEManager::Instance->OnLeave += {this, &FTUEShowAllAttackableTiles::RemoveMarks};
    for (std::size_t i = 0; tileIndicator && i < PlayerState::me->MapTargets.size(); ++i) {
      const IntVector2 cell = IntVector2::FromVector2(PlayerState::me->MapTargets[i]);
      co_await Until([cell] { return bool(MapView::Instance->tiles->At(cell)); });
      marks_.push_back(Mark(*tileIndicator, cell, MapView::Instance->GetTransform()));
      co_await Seconds(delayBetweenIndicators);
    }
  }
  void RemoveMarks() {
    for (const Handle<SceneObject>& mark : std::exchange(marks_, {})) {
      if (mark) mark->Destroy();
    }
  }

  std::vector<Handle<SceneObject>> marks_;
};
MEMBERS(FTUEShowAllAttackableTiles, tileIndicator, delayBetweenIndicators, showLinkedLand)

/// Marks the first one that the player must still take, while it is enabled.
class FTUEShowCurrentAttackableTile : public Component {
 public:
  Handle<SceneObject> tileIdentifierPrefab;

 protected:
  void OnEnable() override { StartTask(SetUpTileIndicator()); }
  void OnDisable() override {
    if (mark_) mark_->Destroy();
  }

 private:
  Task SetUpTileIndicator() {
    std::optional<MapTargets> targets;
    co_await Until([&] {
      targets = MapTargets::Attackable();
      return targets && targets->first;
    });
    mark_ = Mark(*tileIdentifierPrefab, *targets->first, GetTransform());
  }

  Handle<SceneObject> mark_;
};
MEMBERS(FTUEShowCurrentAttackableTile, tileIdentifierPrefab)

}  // namespace
