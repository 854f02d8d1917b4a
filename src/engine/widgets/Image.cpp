#include "engine/widgets/Image.h"

#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"

MEMBERS(Image, sprite, keepsShape, filled, fillAmount, fillDirection)
ENUM_MEMBERS(ImageFill, LeftToRight, RightToLeft, Upwards, Downwards, Clockwise, CounterClockwise)

namespace {

/// The largest area of that shape, in the middle of the other.
Rect Within(Rect area, Vector2 shape) {
  if (shape.x <= 0 || shape.y <= 0) return area;
  Vector2 size = shape * std::min(area.width / shape.x, area.height / shape.y);
  Vector2 corner = area.Centre() - size / 2;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

const Picture* Image::Pixels() const {
  const Handle<Sprite>& shown = Shown();
  return shown && shown->texture ? &shown->Pixels() : nullptr;
}

void Image::BuildMesh(Triangles& mesh, Rect area) {
  if (!Pixels()) return;
  const ImagePart& part = Shown()->part;
  if (keepsShape) area = Within(area, part.size);
  if (filled) {
    AddFilledImage(mesh, area, part, *colour, fillDirection, fillAmount);
  } else if (part.border == Border{}) {
    AddImage(mesh, area, part, *colour);
  } else {
    AddSlicedImage(mesh, area, part, *colour);
  }
}
