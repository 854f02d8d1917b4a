#pragma once

#include "engine/objects/Component.h"
#include "engine/values/Ref.h"
#include "model/map/Tile.h"

/// What floats above a tile of the map or marks it: a name, a timer, hit points. The one in the
/// template says which tiles have it; its copies hang below the tiles' views.
class TileOverlay : public Component {
 public:
  /// Seconds after which it refreshes again; 0 where events tell of all that changes.
  float RefreshRate = 0;
  /// Of those that stand one over the other, above what stands on the tile: how high it is. 0 has
  /// its own place there.
  float height = 0;
  /// Also on land as it was when the player kept a picture of it: nothing counts down there.
  bool inPreview = false;

  virtual bool IsMeantFor(const Tile& tile) const = 0;
  /// The copy that the view keeps.
  void SetUp(const Ref<::Tile>& tile);
  /// False while it has nothing to tell.
  bool IsShown() const { return isShown_; }

 protected:
  /// Only called while there is a tile.
  virtual void Refresh() {}
  void Show(bool isShown);
  const ::Tile& Tile() const { return *tile_; }
  void RefreshTile();

  // Those who override this call it.
  void OnEnable() override;

 private:
  Ref<::Tile> tile_;
  bool isShown_ = true;
};
