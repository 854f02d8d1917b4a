#pragma once

#include <memory>

#include "engine/objects/Bindable.h"
#include "engine/widgets/RawImage.h"
#include "model/map/Grid.h"

/// Shows something about each cell of a region of the map, as a small lozenge: the region is a
/// diamond that stands on its lower corner, as the player sees it on the map.
class RegionPicture : public RawImage {
 public:
  /// Greater ones have several cells to a lozenge.
  static constexpr int kGreatestSize = 256;

  Bindable<Grid::Region> Region;

  /// Where the middle of a cell lies, in parts of the picture's size. What is outside of the region
  /// lies on its edge.
  static Vector2 PlaceOf(Vector2 cell, const Grid::Region& region);
  static IntVector2 CellAt(Vector2 place, const Grid::Region& region);

 protected:
  void BuildMesh(Triangles& mesh, Rect area) override;

  /// A picture of the region in one colour; none where that holds nothing.
  void Begin(Colour8 everywhere = {0, 0, 0, 0});
  /// Cells outside of the picture are left out.
  void Paint(IntVector2 cell, Colour8 colour);

 private:
  int CellsToLozenge() const;

  std::unique_ptr<Texture> texture_;
  Grid::Region painted_;
};
