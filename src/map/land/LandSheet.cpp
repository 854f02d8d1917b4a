/*
 * Keeps flat pieces as finished meshes, so that drawing a frame doesn't go through them one by
 * one. Replace drops a chunk's old patches, groups the new pieces by texture and material and
 * makes one mesh of each group. Draw then only skips or paints whole patches. The conversions
 * between cells, the ground and the tilted view are here as well.
 */
#include "map/land/LandSheet.h"

#include <algorithm>
#include <numbers>

#include "engine/objects/Members.h"
#include "engine/world/ScenePainter.h"
#include "model/map/Grid.h"

MEMBERS(LandSheet)

namespace {

void Add(Triangles& triangles, const LandPiece& piece) {
  const ImagePart& part = piece.sprite->part;
  const Vector2 half = part.size / (2 * Sprite::kUnits) * piece.scale;
  const Rect& texture = part.texture;
  const int first = int(triangles.vertices.size());
  const auto add = [&](Vector2 corner) {
    // Takes corners from 0 to 1 over to -1 to 1 around the middle: {1, 0} becomes {half.x,
    // -half.y} before it is laid on the ground.
    triangles.vertices.push_back(
        {piece.place + LandPiece::OnGround((corner * 2 - Vector2{1, 1}) * half), piece.colour,
         texture.Min() + corner * texture.Size()});
  };
  for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) add(corner);
  // Indices count from the piece's own first vertex, so a second piece uses 4, 5, 6 and 4, 6, 7.
  for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.indices.push_back(first + corner);
}

auto Filling(const LandPiece& piece) {
  return std::pair(piece.sprite->texture.get(), piece.material);
}

}  // namespace

Vector2 LandPiece::PlaceOf(IntVector2 cell) {
  const Vector3 place = Grid::GridReferenceToPosition(cell.x, cell.y);
  return {place.x, place.z};
}

static constexpr float kDiagonal = std::numbers::sqrt2_v<float> / 2;

Vector2 LandPiece::OnGround(Vector2 seen) {
  // Turns by 45 degrees and doubles the height: one unit up as seen is about {1.41, 1.41} on the
  // ground. AsSeen undoes exactly this.
  const float right = seen.x * kDiagonal, away = seen.y * 2 * kDiagonal;
  return {away + right, away - right};
}

Vector2 LandPiece::AsSeen(Vector2 onGround) {
  return {(onGround.x - onGround.y) * kDiagonal, (onGround.x + onGround.y) * kDiagonal / 2};
}

LandSheet::Patch LandSheet::PatchOf(std::int32_t chunk, std::span<const LandPiece> pieces) {
  // The first piece speaks for all, so the span must not be empty and its pieces must share
  // texture and material.
  const LandPiece& first = pieces.front();
  Patch patch{chunk, first.sprite->texture, first.material, {}, {}};
  patch.triangles.vertices.reserve(pieces.size() * 4);
  patch.triangles.indices.reserve(pieces.size() * 6);
  for (const LandPiece& piece : pieces) Add(patch.triangles, piece);
  patch.bounds = patch.triangles.Bounds();
  return patch;
}

void LandSheet::Replace(std::int32_t chunk, std::vector<LandPiece>& pieces) {
  std::erase_if(patches_, [=](const Patch& patch) { return patch.chunk == chunk; });
  // Brings equal fillings together, as the search for the end of a group needs. Being stable, it
  // keeps the order of pieces within a group, and so which one covers another.
  std::ranges::stable_sort(pieces, {}, Filling);
  for (auto from = pieces.begin(); from != pieces.end();) {
    const auto to = std::find_if(
        from, pieces.end(), [&](const LandPiece& one) { return Filling(one) != Filling(*from); });
    patches_.push_back(PatchOf(chunk, {from, to}));
    from = to;
  }
  // New patches were added at the end, so those with the same texture have to be brought side by
  // side again.
  std::ranges::stable_sort(patches_, {}, [](const Patch& patch) { return patch.texture.get(); });
}

void LandSheet::Draw(ScenePainter& painter) {
  for (const Patch& patch : patches_) {
    if (!patch.texture || !painter.Sees(patch.bounds, LandPiece::kToWorld)) continue;
    // Asked for at each drawing, so a material can pulse or change its tint while the meshes stay
    // as they are.
    const Colour shade = patch.material ? patch.material->Shade() : Colour{};
    if (shade.a > 0) {
      painter.Draw(patch.triangles, {.picture = &patch.texture->picture, .tint = shade},
                   LandPiece::kToWorld);
    }
  }
}
