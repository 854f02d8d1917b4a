#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/widgets/LayoutGroup.h"

namespace {

/// The window through which a scroll view shows its content, in a layout: it wants to be as high as
/// the content, which is never lower than the window, and stays where it was scrolled to.
class ScrollLayout : public LayoutGroup {
 protected:
  float Measure(Axis axis) const override {
    float largest = 0;
    for (const Handle<RectTransform>& child : Children())
      largest = std::max(largest, Wish(*child, axis).value_or(0));
    return largest;
  }

  void Arrange(Axis axis, float room) override {
    const bool across = axis == &Vector2::x;
    for (const Handle<RectTransform>& child : Children()) {
      const float scrolled = child->anchoredPosition->y + float(padding->top);
      const float wish = Wish(*child, axis).value_or(0);
      PlaceChild(*child, axis, across ? 0 : -scrolled, across ? room : std::max(room, wish));
    }
  }
};
MEMBERS(ScrollLayout)

}  // namespace
