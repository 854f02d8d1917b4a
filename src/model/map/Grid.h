#pragma once

#include "engine/math/Vector3.h"
#include "engine/values/Global.h"
#include "model/map/IntVector2.h"

namespace Server {
struct MapDataRegion;
}

/// The coordinates of the world map: square cells, which the server sends in square chunks. What
/// the server tunes of it is read anew with every update of the definitions.
class Grid {
 public:
  enum class TileShape { Square, Hexagonal };

  /// A rectangle of cells; all four bounds belong to it. One that is turned inside out holds none.
  struct Region {
    std::int32_t xMin = 0, xMax = 0, yMin = 0, yMax = 0;

    constexpr Region() = default;
    constexpr Region(int xMin, int xMax, int yMin, int yMax)
        : xMin(xMin), xMax(xMax), yMin(yMin), yMax(yMax) {}
    constexpr Region(int x, int y) : Region(x, x, y, y) {}
    explicit Region(const Server::MapDataRegion& region);
    /// All that is no further from the centre than that, to each side; bounds are cut towards zero.
    static Region Around(Vector2 centre, int distance);

    constexpr int Width() const { return xMax - xMin + 1; }
    constexpr int Height() const { return yMax - yMin + 1; }

    constexpr bool Contains(int x, int y) const {
      return xMin <= x && x <= xMax && yMin <= y && y <= yMax;
    }
    bool Overlaps(const Region& other) const;
    Region IntersectionWith(const Region& other) const;
    bool EqualsRegion(const Region& other) const { return *this == other; }

    void ExpandToInclude(int x, int y);
    void Grow(int by);
    void Shrink(int by) { Grow(-by); }
    void Shift(IntVector2 by);
    /// Moves it into the other one; false, and no change, where it is too large for that.
    bool StayWithin(const Region& other);
    /// Up to the next multiples of these.
    void GrowAlign(int alignX, int alignY);

    Vector2 Clamp(Vector2 point) const;
    /// The place within the region as parts of its size, from 0 to 1 unless that may overflow.
    Vector2 ToUVs(Vector2 point, bool allowOverflow) const;
    Vector2 FromUVs(Vector2 uv, bool allowOverflow) const;

    /// The cells of a chunk; with inclusiveMax up to the first cells of the next ones.
    static Region FromChunk(IntVector2 chunk, bool inclusiveMax = false);
    /// The chunk of a cell and those around it, as far as the map goes.
    static Region GridToChunk3x3(int currentX, int currentY);

    constexpr bool operator==(const Region&) const = default;
  };

  static constexpr float UnitsToPixelsScale = 5.12f;
  static constexpr float HexRadius = 2.56f;
  static constexpr float HexSpacingX = 4.43405f, HexSpacingY = 3.84f;
  /// Between the centres of neighbouring square cells, in the world.
  static constexpr float SquareSpacing = 3.620864f;

  static constexpr int safeOffset = 4096;  // no cell lies below minus this
  static Global<int> chunkSize;            // never below 1
  static Global<int> safeOffsetChunk;
  static Global<Region> chunkMapBounds;  // in chunks

  // The digits of packed tiles, see Tile::RefreshPacked.
  static Global<int> coordRange, coordMult, terrainIndexRange, terrainIndexMult, playerIndexMult;
  static constexpr int playerIndexRange = 2304, teleportFlagMult = 212336640;

  /// Stands for field hit points that the server has not told.
  static Global<int> fieldHPUnknown;

  static int ChunkSize() { return chunkSize; }
  /// Takes over the server's settings. Those that are missing or make no sense stay as they were.
  static void Init();

  /// Looks random, and is always the same for a place.
  static constexpr unsigned Scatter(int x, int y) {
    unsigned mixed = unsigned(x) * 0x9e3779b1u ^ unsigned(y) * 0x85ebca77u;
    mixed = (mixed ^ mixed >> 15) * 0x2c1b3c6du;
    return mixed ^ mixed >> 13;
  }

  static IntVector2 GridToChunk(int x, int y);
  /// Of the map's cells the nearest one: links may lead anywhere.
  static IntVector2 NearestCell(int x, int y);

  static Vector3 GridReferenceToPosition(int x, int y, TileShape shape = TileShape::Square);
  static Vector3 GridReferenceToPosition(float x, float y, TileShape shape = TileShape::Square);
  /// The cell at a place of the world, whose z runs along the map's rows.
  static IntVector2 PositionToGridReference(float x, float z, TileShape shape = TileShape::Square);
  static Vector2 PositionToFractionalReference(float x, float z,
                                               TileShape shape = TileShape::Square);

  /// The overview shows a region as a diamond: a square that stands on its lower corner.
  static Vector2 MapLocationToSquareUV(Vector2 location, const Region& region, bool allowOverflow);
  static Vector2 SquareUVToMapLocation(Vector2 point, const Region& region, bool allowOverflow);
};

std::string ToText(const Grid::Region& region);
