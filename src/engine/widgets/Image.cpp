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
  const auto [less, more] = std::minmax({area.width / shape.x, area.height / shape.y});
  Vector2 size = shape * (covers ? more : less);
  Vector2 corner = area.Centre() - size / 2;
  return {corner.x, corner.y, size.x, size.y};
}

/// A picture without its corners: a fan of triangles around the first of eight points.
void AddCutImage(Triangles& mesh, Rect area, const ImagePart& part, Colour8 colour, float cut) {
  const float x = std::min(cut / area.width, 0.5f), y = std::min(cut / 2 / area.height, 0.5f);
  const int first = int(mesh.vertices.size());
  for (Vector2 at :
       {Vector2{x, 0}, {0, y}, {0, 1 - y}, {x, 1}, {1 - x, 1}, {1, 1 - y}, {1, y}, {1 - x, 0}}) {
    mesh.vertices.push_back(
        {area.Min() + at * area.Size(), colour, part.texture.Min() + at * part.texture.Size()});
  }
  for (int i = 1; i < 7; ++i) {
    for (int corner : {0, i, i + 1}) mesh.indices.push_back(first + corner);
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
