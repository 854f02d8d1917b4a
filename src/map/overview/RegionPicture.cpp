/*
 * Draws a region as a texture on a quad turned into a diamond, and converts between cells and
 * places on it. A subclass calls Begin for a fresh texture and then Paint for single cells; both
 * rely on the region copied into painted_.
 */
#include "map/overview/RegionPicture.h"

#include <algorithm>

#include "engine/objects/Members.h"

MEMBERS(RegionPicture, Region)

namespace {
constexpr Vector2 kMiddle{0.5f, 0.5f};
}

Vector2 RegionPicture::PlaceOf(Vector2 cell, const Grid::Region& region) {
  // Half a cell is added to reach the middle: cell 3 lies at 3.5.
  return Grid::MapLocationToSquareUV(cell + kMiddle, region, false);
}

IntVector2 RegionPicture::CellAt(Vector2 place, const Grid::Region& region) {
  const Vector2 cell = Grid::SquareUVToMapLocation(place, region, false);
  // The far edge belongs to the last cell: with an xMax of 9, a result of 10 becomes 9.
  return {std::min(FloorToInt(cell.x), region.xMax), std::min(FloorToInt(cell.y), region.yMax)};
}

void RegionPicture::BuildMesh(Triangles& mesh, Rect area) {
  RawImage::BuildMesh(mesh, area);
  if (mesh.vertices.size() != 4) return;
  const Vector2 min = area.Min(), max = area.Max(), middle = (min + max) * 0.5f;
  // Only positions move, each corner to the middle of a side; the texture coordinates stay, which
  // turns the square picture into a diamond.
  mesh.vertices[0].position = {middle.x, min.y};
  mesh.vertices[1].position = {min.x, middle.y};
  mesh.vertices[2].position = {middle.x, max.y};
  mesh.vertices[3].position = {max.x, middle.y};
}

int RegionPicture::CellsToLozenge() const {
  // Rounds up: 256 cells need 1 to a lozenge, 257 need 2, 600 need 3.
  return (std::max(painted_.Width(), painted_.Height()) + kGreatestSize - 1) / kGreatestSize;
}

void RegionPicture::Begin(Colour8 everywhere) {
  // Paint must measure by the region that the texture was made for, even if Region changes before
  // the next Begin.
  painted_ = Region;
  // Let go before the texture is destroyed, so that the image doesn't refer to a dead one.
  texture = nullptr;
  texture_.reset();
  if (painted_.Width() <= 0 || painted_.Height() <= 0) return;
  const int cells = CellsToLozenge();
  Picture picture((painted_.Width() + cells - 1) / cells, (painted_.Height() + cells - 1) / cells,
                  everywhere);
  picture.filter = Picture::Filter::Nearest;
  texture_ = std::make_unique<Texture>(std::move(picture));
  texture = *texture_;
}

void RegionPicture::Paint(IntVector2 cell, Colour8 colour) {
  if (!texture_ || !painted_.Contains(cell.x, cell.y)) return;
  const int cells = CellsToLozenge();
  // Where several cells share a lozenge, the one painted last shows.
  texture_->picture.Set((cell.x - painted_.xMin) / cells, (cell.y - painted_.yMin) / cells, colour);
}
