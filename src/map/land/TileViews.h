#pragma once

#include "engine/language/Dictionary.h"
#include "engine/objects/Component.h"
#include "engine/values/Event.h"
#include "model/map/Grid.h"

class SimpleTileView;
class Tile;
class TileContainer;

/// What stands on the map, cell by cell, around the place that the player looks at. Things that
/// belong to a tile hang below its view, and go back to the TilePool with it.
///
/// Views of tiles that come or change are built over several frames, the nearest first.
class TileViews : public Component {
 public:
  /// A view came, or its tile shows otherwise; and one is about to go.
  Event<SimpleTileView&> Shown, Leaving;

  /// None where the cell is out of sight or still to come.
  Handle<SimpleTileView> At(IntVector2 cell) const;
  int Count() const { return int(views_.size()); }

  void Look(const TileContainer& tiles, const Grid::Region& area);
  /// Tiles there have changed: those that look otherwise are built anew.
  void Refresh(const Grid::Region& changed);
  void Clear();
  /// Builds up to so many.
  void BuildNearest(int most);
  bool IsComplete() const { return waiting_.empty(); }

 private:
  struct Entry {
    Handle<SimpleTileView> view;
    bool isUpToDate = true;
  };

  void Gather();
  void Build(IntVector2 cell, Tile& tile);
  void Dress(SimpleTileView& view, const Tile& tile);
  void Remove(IntVector2 cell);

  const TileContainer* tiles_ = nullptr;
  Grid::Region area_{0, -1, 0, -1};  // none
  Dictionary<IntVector2, Entry> views_;
  std::vector<IntVector2> waiting_;  // the nearest last
  std::vector<IntVector2> leaving_;  // kept for its memory
};
