/*
 * Turns pictures into textured triangles: whole, with a border that keeps its proportions, or
 * filled up to an amount. The public functions only append to the given Triangles, so several
 * images can share one list. Filling cuts positions and texture coordinates by the same shares, so
 * the picture is uncovered and not squeezed; slicing cuts them by different ones, so the middle
 * stretches while the border keeps its measure.
 */
#include "engine/drawing/ImageMesh.h"

#include <array>
#include <cmath>
#include <numbers>

namespace {

/// From the least to the most, with the two cuts between them.
using Cuts = std::array<float, 4>;

Cuts CutsAlong(float start, float length, float before, float after) {
  return {start, start + before, start + length - after, start + length};
}

/// How much of a border fits into a length: all of it (1) or less.
float Fit(float border, float length) {
  // A border of 40 in a length of 20 gives 0.5.
  return border > length ? std::max(length, 0.0f) / border : 1;
}

/// A length of the part as texture coordinates.
float OnTexture(float length, float textureLength, float partLength) {
  return partLength > 0 ? length / partLength * textureLength : 0;
}

/// Where the border of a square around the middle lies in a direction, 0 being up and a quarter of
/// `turn` to the right.
Vector2 OnSquare(float turn) {
  float angle = turn * 2 * std::numbers::pi_v<float>;
  Vector2 direction{std::sin(angle), std::cos(angle)};
  // Dividing by the larger part moves the point from a circle out to the square: an eighth of a
  // turn gives about (0.71, 0.71) and so the corner (1, 1).
  return Vector2{0.5f, 0.5f} +
         direction * 0.5f / std::max(std::abs(direction.x), std::abs(direction.y));
}

void AddSector(Triangles& to, Rect area, Rect texture, Colour8 colour, float amount,
               bool mirrored) {
  // A fan around the middle. An amount of 0.5 passes the corners at 0.125 and 0.375, which makes
  // five points and three triangles.
  std::vector<Vector2> corners{{0.5f, 0.5f}, OnSquare(0)};
  for (float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
    if (corner < amount) corners.push_back(OnSquare(corner));
  }
  corners.push_back(OnSquare(amount));
  int first = static_cast<int>(to.vertices.size());
  for (Vector2 p : corners) {
    // Position and texture are mirrored together, so the direction turns round but the picture
    // does not.
    if (mirrored) p.x = 1 - p.x;
    to.vertices.push_back(
        {area.Min() + p * area.Size(), colour, texture.Min() + p * texture.Size()});
  }
  for (int i = first + 2; i < static_cast<int>(to.vertices.size()); ++i) {
    to.indices.insert(to.indices.end(), {first, i - 1, i});
  }
}

/// The part of a rectangle that is filled along one direction.
Rect Portion(Rect whole, ImageFill fill, float amount) {
  bool across = fill == ImageFill::LeftToRight || fill == ImageFill::RightToLeft;
  Vector2 size = whole.Size() * (across ? Vector2{amount, 1} : Vector2{1, amount});
  bool fromFar = fill == ImageFill::RightToLeft || fill == ImageFill::Downwards;
  Vector2 corner = fromFar ? whole.Max() - size : whole.Min();
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

void AddImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour) {
  to.AddRect(area, part.texture, colour);
}

void AddSlicedImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour, float scale) {
  auto [left, bottom, right, top] = part.border;
  Rect t = part.texture;
  // The tighter direction decides for both, so the corners keep their shape.
  scale *=
      std::min(Fit((left + right) * scale, area.width), Fit((bottom + top) * scale, area.height));
  Cuts x = CutsAlong(area.x, area.width, left * scale, right * scale);
  Cuts y = CutsAlong(area.y, area.height, bottom * scale, top * scale);
  Cuts u = CutsAlong(t.x, t.width, OnTexture(left, t.width, part.size.x),
                     OnTexture(right, t.width, part.size.x));
  Cuts v = CutsAlong(t.y, t.height, OnTexture(bottom, t.height, part.size.y),
                     OnTexture(top, t.height, part.size.y));
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      Rect piece = Rect::Between({x[column], y[row]}, {x[column + 1], y[row + 1]});
      // The cuts meet where a border is zero or fills the area, which leaves pieces with nothing
      // to draw.
      if (piece.width <= 0 || piece.height <= 0) continue;
      to.AddRect(piece, Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]}), colour);
    }
  }
}

void AddFilledImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour, ImageFill fill,
                    float amount) {
  // Written this way round, it also turns away an amount that is not a number.
  if (!(amount > 0)) return;
  amount = std::min(amount, 1.0f);
  if (fill == ImageFill::Clockwise || fill == ImageFill::CounterClockwise) {
    AddSector(to, area, part.texture, colour, amount, fill == ImageFill::CounterClockwise);
  } else {
    to.AddRect(Portion(area, fill, amount), Portion(part.texture, fill, amount), colour);
  }
}
