#pragma once

#include <map>
#include <optional>

#include "map/land/LandSheet.h"
#include "model/map/Grid.h"

class Tile;
class TileContainer;
struct SpriteLayout;

/// All that lies flat on the map, under what stands there: grass and water, what grows on them, and
/// the borders. It is built chunk by chunk, the nearest first.
class Ground : public Component {
 public:
  // Pictures of the scene, clockwise from the upper left side and from the upper corner. They are
  // white, and tinted by whom the land belongs to.
  std::vector<Handle<Sprite>> borderSides, borderCorners;
  std::vector<Handle<Sprite>> linkedSides;  ///< around land that the player could take
  Handle<Sprite> heldLand;

  /// What the player's own borders are drawn with, and those around land that he could take.
  Material ownBorder, linkedLand, virtualTargetLand;

  /// Shows the chunks that have a part in the area.
  void Look(const TileContainer& tiles, const Grid::Region& area);
  /// Tiles there now show otherwise.
  void Refresh(const Grid::Region& changed);
  void RefreshAll();
  void Clear();
  /// A line around a cell and so many to each side; 0 ends that.
  void ShowRange(IntVector2 middle, int range);
  /// While the player has chosen something of his.
  void PulseOwnBorder(bool pulses) { ownBorder.pulse = pulses ? 2 : 0; }
  /// Builds up to so many chunks that wait for it.
  void Build(int most);
  bool IsComplete() const { return isComplete_; }

 private:
  struct Sheet {
    Handle<LandSheet> drawn;
    std::vector<LandPiece> pieces;  // of the chunk that is being built
  };
  using Place = std::pair<SortingLayer, int>;
  struct Chunk {
    IntVector2 place;
    bool isUpToDate = true;
  };

  std::optional<IntVector2> NextChunk() const;
  void BuildChunk(IntVector2 chunk);
  void AddLand(const Tile& tile);
  void Add(const SpriteLayout& look, Vector3 from, LandPiece piece);
  void Add(Place place, const LandPiece& piece);
  Sheet& SheetAt(Place place);

  void AddBorders(const Tile& tile);
  void AddOwnersBorder(const Tile& tile);
  void AddLinkedLand(const Tile& tile);
  template <class Differs>
  void AddBorder(const Tile& tile, int order, const LandPiece& piece, Differs differs);
  void AddMark(int order, LandPiece piece, const Handle<Sprite>& picture);

  const TileContainer* tiles_ = nullptr;
  Grid::Region area_;
  std::vector<Chunk> chunks_;  // that are shown
  bool isComplete_ = true;
  std::map<Place, Sheet> sheets_;
  std::map<float, Material> pulsing_;  // by the seconds that it takes
};
