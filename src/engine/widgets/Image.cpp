/*
 * Turns the shown sprite into triangles. BuildMesh first fits the area to the sprite's shape if
 * asked to, then takes the first way that applies: partly filled, with cut corners, plain, or
 * sliced along its border.
 */
#include "engine/widgets/Image.h"

#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"

MEMBERS(Image, sprite, keepsShape, covers, cutCorners, filled, fillAmount, fillDirection)
ENUM_MEMBERS(ImageFill, LeftToRight, RightToLeft, Upwards, Downwards, Clockwise, CounterClockwise)

namespace {

/// An area of that shape around the same middle: the largest within the other, or the smallest that
/// covers it.
Rect WithShape(Rect area, Vector2 shape, bool covers) {
  if (shape.x <= 0 || shape.y <= 0) return area;
  // For an area of 200 x 100 and a shape of 50 x 50 the ratios are 4 and 2: it fits at 100 x 100
  // and covers at 200 x 200. The braces make minmax return copies, not references to temporaries.
  const auto [less, more] = std::minmax({area.width / shape.x, area.height / shape.y});
  Vector2 size = shape * (covers ? more : less);
  Vector2 corner = area.Centre() - size / 2;
  return {corner.x, corner.y, size.x, size.y};
}

/// A picture without its corners: a fan of triangles around the first of eight points, and a strip
/// along each cut that fades out, so that it looks smooth.
void AddCutImage(Triangles& mesh, Rect area, const ImagePart& part, Colour8 colour, float cut) {
  // The mesh may hold vertices already, so all indices count from here.
  const int first = int(mesh.vertices.size());
  auto add = [&](Vector2 at, std::uint8_t alpha) {
    // The faded points lie outside the area; clamped, they repeat the edge of the picture.
    const Vector2 across{std::clamp((at.x - area.x) / area.width, 0.0f, 1.0f),
                         std::clamp((at.y - area.y) / area.height, 0.0f, 1.0f)};
    mesh.vertices.push_back({at,
                             {colour.r, colour.g, colour.b, alpha},
                             part.texture.Min() + across * part.texture.Size()});
  };
  auto join = [&](int a, int b, int c) {
    for (int corner : {a, b, c}) mesh.indices.push_back(first + corner);
  };
  // A cut goes half as far up as across: 20 across, 10 up. Half the area is the limit, so that
  // cuts do not cross.
  const float x = std::min(cut, area.width / 2), y = std::min(cut / 2, area.height / 2);
  const Vector2 low = area.Min(), high = area.Max();
  const Vector2 points[] = {{low.x + x, low.y},  {low.x, low.y + y},   {low.x, high.y - y},
                            {low.x + x, high.y}, {high.x - x, high.y}, {high.x, high.y - y},
                            {high.x, low.y + y}, {high.x - x, low.y}};
  for (Vector2 point : points) add(point, colour.a);
  for (int i = 1; i < 7; ++i) join(0, i, i + 1);
  // At right angles to cuts of that slope and about one unit long, in the order of the pairs of
  // points above.
  constexpr Vector2 kOutwards[] = {{-0.45f, -0.9f}, {-0.45f, 0.9f}, {0.45f, 0.9f}, {0.45f, -0.9f}};
  for (int i = 0; i < 4; ++i) {
    // Where the next two vertices will land, counted from the first as join expects.
    const int start = 2 * i, faded = int(mesh.vertices.size()) - first;
    add(points[start] + kOutwards[i], 0);
    add(points[start + 1] + kOutwards[i], 0);
    join(start, start + 1, faded);
    join(start + 1, faded, faded + 1);
  }
}

}  // namespace

const Picture* Image::Pixels() const {
  const Handle<Sprite>& shown = Shown();
  return shown && shown->texture ? &shown->Pixels() : nullptr;
}

void Image::BuildMesh(Triangles& mesh, Rect area) {
  if (!Pixels()) return;
  const ImagePart& part = Shown()->part;
  // Where both are set, covering wins.
  if (keepsShape || covers) area = WithShape(area, part.size, covers);
  if (filled) {
    AddFilledImage(mesh, area, part, *colour, fillDirection, fillAmount);
  } else if (cutCorners > 0 && area.width > 0 && area.height > 0) {
    AddCutImage(mesh, area, part, *colour, cutCorners);
  } else if (part.border == Border{}) {
    AddImage(mesh, area, part, *colour);
  } else {
    AddSlicedImage(mesh, area, part, *colour);
  }
}
