#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"

namespace {

/// The anchors of its object's rectangle one by one, for binders that move or stretch it.
class RectTransformBinder : public Component {
 public:
  void Left(float x) { Rect().anchorMin = {x, Rect().anchorMin->y}; }
  void Top(float y) { Rect().anchorMin = {Rect().anchorMin->x, y}; }
  void Right(float x) { Rect().anchorMax = {x, Rect().anchorMax->y}; }
  void Bottom(float y) { Rect().anchorMax = {Rect().anchorMax->x, y}; }

 private:
  RectTransform& Rect() { return RectTransform::Of(*this); }
};
MEMBERS(RectTransformBinder, Left, Top, Right, Bottom)

}  // namespace
