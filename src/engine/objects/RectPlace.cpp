#include "engine/objects/RectPlace.h"

#include <optional>

#include "engine/content/ContentValue.h"
#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"

namespace {

/// What a file says of one direction, by the names that it has there.
struct Side {
  float Vector2::*axis;
  const char *low, *high, *size;
};
constexpr Side kSides[] = {{&Vector2::x, "left", "right", "width"},
                           {&Vector2::y, "bottom", "top", "height"}};

std::optional<float> Distance(const ContentValue& value, const char* name) {
  if (!value.Has(name)) return {};
  return float(value[name].Number());
}

/// Hangs the rectangle on the edges that the file names. A size alone keeps the edge or middle that
/// it hung on before.
void PlaceSide(RectTransform& rect, const ContentValue& value, const Side& side) {
  const auto axis = side.axis;
  const auto low = Distance(value, side.low), high = Distance(value, side.high),
             size = Distance(value, side.size);
  if (!low && !high && !size) return;
  if (low && high && size) {
    value[side.size].Fail(std::string("follows from \"") + side.low + "\" and \"" + side.high +
                          "\"");
  }
  Vector2 from = *rect.anchorMin, to = *rect.anchorMax, extent = *rect.sizeDelta,
          place = *rect.anchoredPosition;
  const float pivot = *rect.pivot.*axis;
  const bool stretched = from.*axis != to.*axis;
  if (low && high) {
    from.*axis = 0;
    to.*axis = 1;
    extent.*axis = -*low - *high;
    place.*axis = *low + extent.*axis * pivot;
  } else {
    if (stretched && !size) value.Fail(std::string("needs \"") + side.size + "\" as well");
    const float at = low ? 0 : high ? 1 : stretched ? 0.5f : from.*axis;
    const float before = stretched ? 0 : place.*axis + extent.*axis * (at - pivot);
    const float distance = low ? *low : high ? -*high : before;
    from.*axis = to.*axis = at;
    if (size) extent.*axis = *size;
    place.*axis = distance + extent.*axis * (pivot - at);
  }
  rect.anchorMin = from;
  rect.anchorMax = to;
  rect.sizeDelta = extent;
  rect.anchoredPosition = place;
}

/// One margin for all sides, or [left, bottom, right, top], between the anchors.
void SetMargins(RectTransform& rect, const ContentValue& value) {
  if (!value.IsNumber() && value.Size() != 4) value.Fail("expected 1 or 4 numbers");
  auto margin = [&](std::size_t i) {
    return float((value.IsNumber() ? value : value.At(i)).Number());
  };
  rect.SetOffsets({margin(0), margin(1)}, {-margin(2), -margin(3)});
}

bool IsDistance(const std::string& name) {
  for (const Side& side : kSides) {
    if (name == side.low || name == side.high || name == side.size) return true;
  }
  return false;
}

}  // namespace

void PlaceRect(RectTransform& rect, const ContentValue& value) {
  if (value.Has("fill")) {
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 1};
  }
  // Margins and distances count from the pivot and anchors that the same record may set.
  value.ForEach([&](const std::string& name, const ContentValue& field) {
    if (IsDistance(name) || name == "fill") return;
    FoundMember found = ClassInfo::Find(typeid(RectTransform), name);
    if (!found || !found.member->field) field.Fail("rectangles have no such field");
    found.member->field->load(found.Address(&rect), field);
  });
  if (value.Has("fill")) SetMargins(rect, value["fill"]);
  for (const Side& side : kSides) PlaceSide(rect, value, side);
}
