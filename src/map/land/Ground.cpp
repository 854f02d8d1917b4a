/*
 * Builds the flat land in chunks and keeps those near the area last looked at. Look sets the tiles
 * and the area and drops distant chunks, Refresh marks chunks as out of date, and Build makes up
 * for both, a few chunks per call. BuildChunk collects a chunk's pieces in sheets, one for each
 * layer and order, and then swaps them in together. Until then an outdated chunk stays on show, so
 * changes leave no holes. Without tiles from Look there is nothing to build.
 */
#include "map/land/Ground.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "model/map/TileContainer.h"
#include "views/tiles/TileSprites.h"

MEMBERS(Ground, borderSides, borderCorners, linkedSides, heldLand)

namespace {

/// From 0 to 1: one value for every so many cells, and what lies between is even.
template <int kStep>
float Noise(int x, int y) {
  const auto at = [](int column, int row) {
    return float(Grid::Scatter(column, row) % 1024) / 1024;
  };
  // Rounds down below zero too, where plain division would round up: with steps of 5, -1 and -5
  // give -1, and -6 gives -2.
  const auto cut = [](int n) { return n >= 0 ? n / kStep : (n + 1) / kStep - 1; };
  const int column = cut(x), row = cut(y);
  const float right = float(x - column * kStep) / kStep, up = float(y - row * kStep) / kStep;
  // Blends the values at the four surrounding grid points, first along x, then along y. With steps
  // of 5, x = 7 lies in column 1, 0.4 of the way to column 2.
  const float below = std::lerp(at(column, row), at(column + 1, row), right);
  return std::lerp(below, std::lerp(at(column, row + 1), at(column + 1, row + 1), right), up);
}

/// The corners of a tile at which the grass is lighter, as its pictures count them. Tiles that
/// share a corner agree on it.
Edges LightCorners(int x, int y) {
  const auto isLight = [](int cornerX, int cornerY) {
    // Broad patches are roughened by finer ones: 0.6 and 0.5 give 0.39 + 0.175 = 0.565, which is
    // just light. A greater limit makes light grass rarer.
    return Noise<5>(cornerX, cornerY) * 0.65f + Noise<2>(cornerX, cornerY) * 0.35f > 0.54f;
  };
  // One bit for each corner, clockwise from the one at x + 1, y + 1. If only the two corners at x
  // + 1 are light, the result is 3.
  return Edges(isLight(x + 1, y + 1) * 1 + isLight(x + 1, y) * 2 + isLight(x, y) * 4 +
               isLight(x, y + 1) * 8);
}

/// All chunks that have a part in an area, counted in chunks.
Grid::Region ChunksOf(const Grid::Region& area) {
  const IntVector2 first = Grid::GridToChunk(area.xMin, area.yMin),
                   last = Grid::GridToChunk(area.xMax, area.yMax);
  return {first.x, last.x, first.y, last.y};
}

}  // namespace

void Ground::Look(const TileContainer& tiles, const Grid::Region& area) {
  // Chunks made from another container are worthless, while for the same one they are kept and
  // only the area moves.
  if (tiles_ != &tiles) Clear();
  tiles_ = &tiles;
  area_ = area;
  isComplete_ = false;
  Grid::Region kept = ChunksOf(area);
  // One more chunk on each side is kept, so that moving to and fro over a chunk's edge doesn't
  // build it anew each time.
  kept.Grow(1);
  std::vector<LandPiece> none;
  std::erase_if(chunks_, [&](const Chunk& chunk) {
    if (kept.Contains(chunk.place.x, chunk.place.y)) return false;
    for (auto& [place, sheet] : sheets_) sheet.drawn->Replace(chunk.place.GetHashCode(), none);
    return true;
  });
}

void Ground::Refresh(const Grid::Region& changed) {
  const Grid::Region chunks = ChunksOf(changed);
  for (Chunk& chunk : chunks_) {
    if (!chunks.Contains(chunk.place.x, chunk.place.y)) continue;
    // Chunks that aren't in the list need no mark, since NextChunk finds them missing.
    chunk.isUpToDate = isComplete_ = false;
  }
}

void Ground::RefreshAll() {
  for (Chunk& chunk : chunks_) chunk.isUpToDate = false;
  isComplete_ = false;
}

void Ground::Clear() {
  chunks_.clear();
  for (auto& [place, sheet] : sheets_) sheet.drawn->RemoveAll();
  tiles_ = nullptr;  // they may be gone before others come
  isComplete_ = false;
}

void Ground::Build(int most) {
  for (; most > 0 && !isComplete_; --most) {
    const std::optional<IntVector2> next = NextChunk();
    // Once nothing is left, the flag spares later calls the search until Look or a refresh resets
    // it.
    next ? BuildChunk(*next) : void(isComplete_ = true);
  }
}

std::optional<IntVector2> Ground::NextChunk() const {
  if (!tiles_) return {};
  const Grid::Region chunks = ChunksOf(area_);
  const Vector2 middle{float(area_.xMin + area_.xMax) / 2, float(area_.yMin + area_.yMax) / 2};
  std::optional<IntVector2> nearest;
  float least = 0;
  for (int x = chunks.xMin; x <= chunks.xMax; ++x) {
    for (int y = chunks.yMin; y <= chunks.yMax; ++y) {
      const IntVector2 place{x, y};
      const auto known = std::ranges::find(chunks_, place, &Chunk::place);
      if (known != chunks_.end() && known->isUpToDate) continue;
      // Measured from the middle of the area to the closest point of the chunk, so it is 0 for the
      // chunk that holds the middle. Squares are enough for comparing.
      const float distance =
          (Grid::Region::FromChunk(place).Clamp(middle) - middle).LengthSquared();
      if (nearest && distance >= least) continue;
      nearest = place;
      least = distance;
    }
  }
  return nearest;
}

void Ground::BuildChunk(IntVector2 chunk) {
  for (auto& [place, sheet] : sheets_) sheet.pieces.clear();
  const Grid::Region cells = Grid::Region::FromChunk(chunk);
  for (int x = cells.xMin; x <= cells.xMax; ++x) {
    for (int y = cells.yMin; y <= cells.yMax; ++y) {
      const Ref<Tile>& tile = tiles_->GetTile(x, y);
      if (!tile) continue;
      AddLand(*tile);
      AddBorders(*tile);
    }
  }
  // Sheets without pieces take part too, or what the chunk had there before would stay on show.
  for (auto& [place, sheet] : sheets_) sheet.drawn->Replace(chunk.GetHashCode(), sheet.pieces);
  const auto known = std::ranges::find(chunks_, chunk, &Chunk::place);
  known != chunks_.end() ? void(known->isUpToDate = true) : chunks_.push_back({chunk});
}

void Ground::AddLand(const Tile& tile) {
  TilePool& pool = *TilePool::Instance;
  const bool highlighted = TileSprites::IsHighlighted(tile);
  const LandPiece piece{
      .material = highlighted ? &pool.capturableMaterial : &pool.nonCapturableMaterial,
      .place = LandPiece::PlaceOf({tile.X, tile.Y})};
  const TileLayout* ground =
      pool.FindGround(tile.TileBottomSubType, tile.DegradationLevel, LightCorners(tile.X, tile.Y));
  for (const TileLayout* look : {ground, TileSprites::FindTopping(tile)}) {
    if (!look) continue;
    Add(*look, {}, piece);
    // Details are placed relative to the picture that they belong to, hence its position as the
    // start.
    for (const SpriteLayout& detail : look->SpriteDetails) Add(detail, look->Position, piece);
  }
}

void Ground::Add(const SpriteLayout& look, Vector3 from, LandPiece piece) {
  if (!look.Lies() || !IsSupported(look.FeatureRequired)) return;
  const Handle<Sprite> sprite = TilePool::Instance->GetSprite(look.Sprite.value);
  if (!sprite) return;
  piece.sprite = sprite.get();
  piece.place += LandPiece::OnGround((from + look.Position).XY());
  // A negative width mirrors the picture when its corners are worked out.
  piece.scale = {look.FlipX ? -look.Scale.x : look.Scale.x, look.Scale.y};
  piece.colour = look.Colour;
  if (look.Pulse > 0) {
    // Pieces with the same pulse share one material. The map never moves its elements, so pointers
    // held by pieces stay valid when other materials are added.
    Material& material = pulsing_[look.Pulse];
    material.pulse = look.Pulse;
    piece.material = &material;
  }
  Add({look.Layer, look.OrderInLayer}, piece);
}

void Ground::Add(Place place, const LandPiece& piece) { SheetAt(place).pieces.push_back(piece); }

Ground::Sheet& Ground::SheetAt(Place place) {
  // The first use of a place makes an empty entry, and the scene object follows once. Clear
  // empties sheets but keeps them for the next tiles.
  Sheet& sheet = sheets_[place];
  if (!sheet.drawn) {
    sheet.drawn = SceneObject::New("sheet", GetTransform()).Add<LandSheet>();
    sheet.drawn->sortingLayer = place.first;
    sheet.drawn->sortingOrder = place.second;
  }
  return sheet;
}
