#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"

namespace {

/// The anchors of its object's rectangle one by one, for binders that move or stretch it.
class RectTransformBinder : public Component {
 public:
  Property<float> Left{this}, Top{this}, Right{this}, Bottom{this};

 protected:
  void OnCreate() override {
    const RectTransform& rect = RectTransform::Of(*this);
    Left.Silent() = rect.anchorMin->x;
    Top.Silent() = rect.anchorMin->y;
    Right.Silent() = rect.anchorMax->x;
    Bottom.Silent() = rect.anchorMax->y;
  }
  void OnChanged(const void*) override {
    RectTransform& rect = RectTransform::Of(*this);
    rect.anchorMin = {Left, Top};
    rect.anchorMax = {Right, Bottom};
  }
};
MEMBERS(RectTransformBinder, Left, Top, Right, Bottom)

}  // namespace
