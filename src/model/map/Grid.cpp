/*
 * Converts between cells of the world map, the chunks that hold them and places in the world, and
 * does the arithmetic of rectangles of cells. Init derives the shared sizes from the definitions,
 * and the conversions read them at each call, so chunk numbers worked out before a change of chunk
 * size no longer fit. GridToChunk and Region::FromChunk undo each other and share safeOffset and
 * safeOffsetChunk. GridToChunk3x3 combines them with NearestCell to find the window around a cell.
 */
#include "model/map/Grid.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "engine/language/Format.h"
#include "enums/GlobalSettings.h"
#include "protocol/Map.h"

Global<int> Grid::chunkSize{16};
Global<int> Grid::safeOffsetChunk{256};
Global<Grid::Region> Grid::chunkMapBounds;
Global<int> Grid::coordRange{48};
Global<int> Grid::coordMult{48};
Global<int> Grid::terrainIndexRange{40};
Global<int> Grid::terrainIndexMult{2304};
Global<int> Grid::playerIndexMult{92160};
Global<int> Grid::fieldHPUnknown{-1};

namespace {

/// The former value where the server sets none that a size can have.
int SizeSetting(GlobalSettings setting, int former) {
  int size = GameDefinitions::GlobalSettingAsInt(setting);
  return size > 0 ? size : former;
}

Vector2 ClampUV(Vector2 uv, bool allowOverflow) {
  if (allowOverflow) return uv;
  return {std::clamp(uv.x, 0.0f, 1.0f), std::clamp(uv.y, 0.0f, 1.0f)};
}

/// Rows with an even number stand half a cell further right.
Vector3 HexPosition(float x, float y, bool isOddRow) {
  float offset = isOddRow ? 0 : Grid::HexSpacingX * 0.5f;
  return {x * Grid::HexSpacingX + offset, 0, y * Grid::HexSpacingY};
}

// ToInt cuts towards zero, so half a cell is added away from zero first: 2.5 gives 3, -2.5 gives
// -3, and -0.4 gives 0.
int RoundHalvesAwayFromZero(float cells) { return ToInt(cells >= 0 ? cells + 0.5f : cells - 0.5f); }

// The cut-off division ignores the shift of every other row and may miss by one, so the guess and
// its eight neighbours are measured by squared distance. At equal distance the first one found
// stays.
IntVector2 NearestHex(float x, float z) {
  IntVector2 guess{ToInt(x / Grid::HexSpacingX), ToInt(z / Grid::HexSpacingY)};
  IntVector2 nearest = guess;
  float nearestDistance = 999999;
  for (int i = -1; i <= 1; ++i) {
    for (int j = -1; j <= 1; ++j) {
      IntVector2 cell = guess + IntVector2{i, j};
      Vector3 at = HexPosition(float(cell.x), float(cell.y), cell.y % 2 != 0);
      float distance = Vector2{at.x - x, at.z - z}.LengthSquared();
      if (distance >= nearestDistance) continue;
      nearestDistance = distance;
      nearest = cell;
    }
  }
  return nearest;
}

/// All cells of a rectangle of chunks.
Grid::Region CellsOf(const Grid::Region& chunks) {
  // The chunks must not be inside out, because ExpandToInclude would make a filled rectangle of
  // them.
  Grid::Region cells = Grid::Region::FromChunk({chunks.xMin, chunks.yMin});
  const Grid::Region last = Grid::Region::FromChunk({chunks.xMax, chunks.yMax});
  cells.ExpandToInclude(last.xMax, last.yMax);
  return cells;
}

// Widens step by step: 5 to 9 with align 4 becomes 4 to 12. An align of 0 leaves the axis alone,
// as nothing can be divided by it.
void GrowAlignAxis(std::int32_t& min, std::int32_t& max, int align) {
  if (align == 0) return;
  while (min % align != 0) --min;
  while (max % align != 0) ++max;
}

}  // namespace

void Grid::Init() {
  if (GameDefinitions::AllGlobalSettingDefinitions[GlobalSettings::FieldHPUnknown]) {
    fieldHPUnknown = GameDefinitions::GlobalSettingAsInt(GlobalSettings::FieldHPUnknown);
  }
  chunkSize = SizeSetting(GlobalSettings::ChunkSize, chunkSize);
  // Each size builds on the ones before, so the order counts. With a chunk size of 16 this gives
  // 256, then 48 for coordRange, 2304 for terrainIndexMult and, with 40 terrains, 92160 for
  // playerIndexMult.
  safeOffsetChunk = safeOffset / chunkSize;
  terrainIndexRange = SizeSetting(GlobalSettings::TerrainIndexMax, terrainIndexRange);
  coordRange = 3 * chunkSize;
  coordMult = int(coordRange);
  terrainIndexMult = coordRange * coordMult;
  playerIndexMult = terrainIndexRange * terrainIndexMult;
  int half = GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxSupportedMapSize) / 2;
  if (half <= 0) return;
  // Needs the new chunkSize and safeOffsetChunk. A map size of 1000 spans cells -500 to 499, which
  // lie in chunks -32 to 31.
  IntVector2 first = GridToChunk(-half, -half), last = GridToChunk(half - 1, half - 1);
  chunkMapBounds = Region(first.x, last.x, first.y, last.y);
}

// The offset keeps the dividend from being negative, so that the division rounds down on both
// sides of zero: cell -1 gives 4095 / 16 - 256 = -1, where -1 / 16 would give 0. This holds for
// cells from -4096 on.
IntVector2 Grid::GridToChunk(int x, int y) {
  int size = chunkSize, offset = safeOffsetChunk;
  return {(x + safeOffset) / size - offset, (y + safeOffset) / size - offset};
}

IntVector2 Grid::NearestCell(int x, int y) {
  const Region map = CellsOf(chunkMapBounds);
  return {std::clamp(x, map.xMin, map.xMax), std::clamp(y, map.yMin, map.yMax)};
}

Vector3 Grid::GridReferenceToPosition(int x, int y, TileShape shape) {
  if (shape == TileShape::Hexagonal) return HexPosition(float(x), float(y), y % 2 != 0);
  return {float(x) * SquareSpacing, 0, float(y) * SquareSpacing};
}

Vector3 Grid::GridReferenceToPosition(float x, float y, TileShape shape) {
  // A place between two rows takes the shift of the row that it rounds to.
  if (shape == TileShape::Hexagonal) return HexPosition(x, y, RoundToInt(y) % 2 != 0);
  return {x * SquareSpacing, 0, y * SquareSpacing};
}

IntVector2 Grid::PositionToGridReference(float x, float z, TileShape shape) {
  if (shape == TileShape::Hexagonal) return NearestHex(x, z);
  return {RoundHalvesAwayFromZero(x / SquareSpacing), RoundHalvesAwayFromZero(z / SquareSpacing)};
}

Vector2 Grid::PositionToFractionalReference(float x, float z, TileShape shape) {
  if (shape == TileShape::Hexagonal) return {x, z};
  return {x / SquareSpacing, z / SquareSpacing};
}

Vector2 Grid::MapLocationToSquareUV(Vector2 location, const Region& region, bool allowOverflow) {
  Vector2 uv = region.ToUVs(location, allowOverflow);
  // Turns the square by 45 degrees and shrinks it to fit: the corner (0,0) goes to (0.5,0), (1,0)
  // to (1,0.5) and (1,1) to (0.5,1). SquareUVToMapLocation does the reverse.
  return {0.5f + 0.5f * uv.x - 0.5f * uv.y, 0.5f * uv.x + 0.5f * uv.y};
}

Vector2 Grid::SquareUVToMapLocation(Vector2 point, const Region& region, bool allowOverflow) {
  Vector2 fromCorner = point - Vector2{0.5f, 0};
  return region.FromUVs({fromCorner.x + fromCorner.y, fromCorner.y - fromCorner.x}, allowOverflow);
}

Grid::Region::Region(const Server::MapDataRegion& region)
    : Region(region.xMin, region.xMax, region.yMin, region.yMax) {}

Grid::Region Grid::Region::Around(Vector2 centre, int distance) {
  auto by = float(distance);
  return {ToInt(centre.x - by), ToInt(centre.x + by), ToInt(centre.y - by), ToInt(centre.y + by)};
}

bool Grid::Region::Overlaps(const Region& other) const {
  return xMin <= other.xMax && xMax >= other.xMin && yMin <= other.yMax && yMax >= other.yMin;
}

// Regions that do not meet give one that is inside out: 0 to 3 and 5 to 8 become 5 to 3, in which
// Contains finds nothing.
Grid::Region Grid::Region::IntersectionWith(const Region& other) const {
  return {std::max(xMin, other.xMin), std::min(xMax, other.xMax), std::max(yMin, other.yMin),
          std::min(yMax, other.yMax)};
}

void Grid::Region::ExpandToInclude(int x, int y) {
  *this = {std::min(xMin, x), std::max(xMax, x), std::min(yMin, y), std::max(yMax, y)};
}

void Grid::Region::Grow(int by) { *this = {xMin - by, xMax + by, yMin - by, yMax + by}; }

void Grid::Region::Shift(IntVector2 by) {
  *this = {xMin + by.x, xMax + by.x, yMin + by.y, yMax + by.y};
}

bool Grid::Region::StayWithin(const Region& other) {
  if (Width() > other.Width() || Height() > other.Height()) return false;
  // Since it fits, at most one of the two terms for an axis differs from zero. 8 to 12 within 0 to
  // 10 moves by -2, to 6 to 10.
  Shift({std::max(0, other.xMin - xMin) + std::min(0, other.xMax - xMax),
         std::max(0, other.yMin - yMin) + std::min(0, other.yMax - yMax)});
  return true;
}

void Grid::Region::GrowAlign(int alignX, int alignY) {
  GrowAlignAxis(xMin, xMax, alignX);
  GrowAlignAxis(yMin, yMax, alignY);
}

Vector2 Grid::Region::Clamp(Vector2 point) const {
  return {std::min(std::max(float(xMin), point.x), float(xMax)),
          std::min(std::max(float(yMin), point.y), float(yMax))};
}

// Width counts cells, so in a region from 0 to 15 the point 15 gives 0.9375 and only 16 gives 1.
// FromUVs accordingly turns 1 into xMax + 1.
Vector2 Grid::Region::ToUVs(Vector2 point, bool allowOverflow) const {
  return ClampUV(
      {(point.x - float(xMin)) / float(Width()), (point.y - float(yMin)) / float(Height())},
      allowOverflow);
}

Vector2 Grid::Region::FromUVs(Vector2 uv, bool allowOverflow) const {
  uv = ClampUV(uv, allowOverflow);
  return {float(xMin) + uv.x * float(Width()), float(yMin) + uv.y * float(Height())};
}

Grid::Region Grid::Region::FromChunk(IntVector2 chunk, bool inclusiveMax) {
  // With 16 cells to a chunk, chunk -1 starts at 16 * 255 - 4096 = -16 and ends at -1, or at 0
  // with inclusiveMax.
  int x = chunkSize * (chunk.x + safeOffsetChunk) - safeOffset;
  int y = chunkSize * (chunk.y + safeOffsetChunk) - safeOffset;
  int length = inclusiveMax ? chunkSize : chunkSize - 1;
  return {x, x + length, y, y + length};
}

Grid::Region Grid::Region::GridToChunk3x3(int currentX, int currentY) {
  // Moving the cell onto the map first means that its own chunk always survives the intersection
  // below, so CellsOf gets no empty rectangle. In a corner of a larger map, 2 by 2 chunks remain.
  const IntVector2 cell = NearestCell(currentX, currentY);
  const IntVector2 chunk = GridToChunk(cell.x, cell.y);
  Region chunks(chunk.x, chunk.y);
  chunks.Grow(1);
  return CellsOf(chunks.IntersectionWith(chunkMapBounds));
}

std::string ToText(const Grid::Region& region) {
  return Format("{0},{1}-{2},{3} [{4}x{5}]", region.xMin, region.yMin, region.xMax, region.yMax,
                region.Width(), region.Height());
}
