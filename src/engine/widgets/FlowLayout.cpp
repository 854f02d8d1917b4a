/*
 * Breaks the children into lines and places them one axis at a time. Measure and Arrange both get
 * their lines from Lines, so that they agree. The lines depend on the present width, so heights
 * are right only once the width is set.
 */
#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/widgets/LayoutGroup.h"

namespace {

/// Places the children beside each other at their own sizes, as a text its words: where a line is
/// full, they go on below it. None is wider than a line.
class FlowLayout : public LayoutGroup {
 public:
  Property<Vector2> spacing{this};

 protected:
  float Measure(Axis axis) const override {
    const float room = RectTransform::Of(*this).Size().x - float(padding->left + padding->right);
    const bool across = axis == &Vector2::x;
    // Starts one spacing short, since every child or line brings one along: three of 50 with a
    // spacing of 10 make -10 + 180 = 170. Without children this stays negative, hence the max at
    // the end.
    float size = -(*spacing).*axis;
    if (across) {
      for (const Handle<RectTransform>& child : Children())
        size += Length(*child, axis) + spacing->x;
    } else {
      for (const Line& line : Lines(room)) size += Height(line) + spacing->y;
    }
    return std::max(size, 0.0f);
  }

  void Arrange(Axis axis, float room) override {
    const bool across = axis == &Vector2::x;
    const float width = RectTransform::Of(*this).Size().x - float(padding->left + padding->right);
    float down = across ? 0 : Before(axis, room - Measure(axis));
    for (const Line& line : Lines(width)) {
      const float height = across ? 0 : Height(line);
      float at = across ? Before(axis, room - line.width) : 0;
      for (int i = line.first; i < line.end; ++i) {
        RectTransform& child = *Children()[std::size_t(i)];
        // Narrowed just as in Lines, or the children would not add up to the width of their line.
        const float size = across ? std::min(Length(child, axis), width) : Length(child, axis);
        // Downwards a child is centred in its line: one of 20 in a line of 40 sits 10 lower.
        PlaceChild(child, axis, across ? at : down + (height - size) / 2, size);
        at += size + spacing->x;
      }
      down += height + spacing->y;
    }
  }

 private:
  struct Line {
    int first = 0, end = 0;  // of the children
    float width = 0;
  };

  static float Length(const RectTransform& child, Axis axis) {
    return Wish(child, axis).value_or(child.Size().*axis);
  }

  float Height(const Line& line) const {
    float height = 0;
    for (int i = line.first; i < line.end; ++i)
      height = std::max(height, Length(*Children()[std::size_t(i)], &Vector2::y));
    return height;
  }

  std::vector<Line> Lines(float room) const {
    std::vector<Line> lines;
    for (int i = 0; i < int(Children().size()); ++i) {
      const float width = std::min(Length(*Children()[std::size_t(i)], &Vector2::x), room);
      // The 0.01 forgives rounding. With room for 100 and a spacing of 10, widths of 40 and 40
      // fill 90, and another 30 would need 130, so it starts a new line.
      const bool fits = !lines.empty() && lines.back().width + spacing->x + width <= room + 0.01f;
      if (!fits) lines.push_back({i, i, -spacing->x});
      lines.back().end = i + 1;
      lines.back().width += spacing->x + width;
    }
    return lines;
  }
};
MEMBERS(FlowLayout, spacing)

}  // namespace
