/*
 * Lines children up along one axis and treats each by itself across it. Measure reports what they
 * need, and Arrange places them in the room there really is. Along the layout ArrangeAlong spreads
 * what is left over, or takes away what is missing; Length supplies the sizes for both measuring
 * and placing, so the two agree.
 */
#include "engine/widgets/LinearLayout.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/HorizontalLayout.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/VerticalLayout.h"

MEMBERS(LinearLayout, spacing, stretch, equal, reversed)
MEMBERS(VerticalLayout)
MEMBERS(HorizontalLayout)

namespace {

float ShareOf(const RectTransform& child) {
  return child.roles.element ? float(child.roles.element->share) : 0;
}

bool Wraps(const RectTransform& child) {
  return child.roles.graphic && child.roles.graphic->Wraps();
}

}  // namespace

/// Along the layout. A child that shares free room has no size of its own to keep.
float LinearLayout::Length(const RectTransform& child) const {
  std::optional<float> wish = Wish(child, along_);
  if (wish) return *wish;
  return equal || ShareOf(child) > 0 ? 0 : child.Size().*along_;
}

bool LinearLayout::GivesWay(const RectTransform& child) const {
  const bool may = child.roles.element && child.roles.element->givesWay;
  return may || ShareOf(child) > 0 || (along_ == &Vector2::x && Wraps(child));
}

float LinearLayout::Measure(Axis axis) const {
  float largest = 0, sum = 0;
  for (const Handle<RectTransform>& child : Children()) {
    float size = axis == along_ ? Length(*child)
                                : Wish(*child, axis).value_or(stretch ? 0 : child->Size().*axis);
    largest = std::max(largest, size);
    sum += size;
  }
  if (axis != along_) return largest;
  float count = float(Children().size());
  // Children of 50, 80 and 60 with a spacing of 10 need 190 + 20 = 210, or 80 * 3 + 20 = 260 when
  // all are equal.
  return (equal ? largest * count : sum) + spacing * std::max(count - 1, 0.0f);
}

void LinearLayout::Arrange(Axis axis, float room) {
  if (axis == along_) return ArrangeAlong(room);
  for (const Handle<RectTransform>& child : Children()) {
    float size = stretch ? room : Wish(*child, axis).value_or(child->Size().*axis);
    // Texts that wrap and inner layouts are held to the width of the room, even where they ask for
    // more.
    const bool narrows = axis == &Vector2::x && (Wraps(*child) || child->roles.layout);
    if (narrows) size = std::min(size, room);
    PlaceChild(*child, axis, Before(axis, room - size), size);
  }
}

void LinearLayout::ArrangeAlong(float room) {
  const auto& children = Children();
  float count = float(children.size()), shares = 0;
  float free = room - spacing * std::max(count - 1, 0.0f);
  float each = equal ? std::max(free / std::max(count, 1.0f), 0.0f) : 0;
  for (const Handle<RectTransform>& child : children) free -= equal ? each : Length(*child);
  // Room to spare is divided by share, missing room by length among those that give way. With 200
  // for lengths of 150 and 100, free is -50: they lose 30 and 20 and become 120 and 80.
  auto share = [&](const RectTransform& child) {
    if (equal) return 0.0f;
    if (free >= 0) return ShareOf(child);
    return GivesWay(child) ? Length(child) : 0;
  };
  for (const Handle<RectTransform>& child : children) shares += share(*child);
  // Where children take up the free room, none is left for the alignment.
  float at = shares > 0 ? 0 : Before(along_, free);
  for (std::size_t i = 0; i < children.size(); ++i) {
    RectTransform& child = *children[reversed ? children.size() - 1 - i : i];
    float size = equal ? each : Length(child);
    if (shares > 0) size = std::max(size + free * share(child) / shares, 0.0f);
    PlaceChild(child, along_, at, size);
    at += size + spacing;
  }
}
