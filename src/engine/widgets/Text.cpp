/*
 * Lays out a text for its rectangle, keeps the result, and turns it into triangles when the widget
 * is drawn. Layout() is the centre: Wish() and BuildMesh() call it first and then read what it
 * left in the mutable members. A new text clears isLaidOut_, while changed settings or a changed
 * area are noticed by comparing them with those kept.
 */
#include "engine/widgets/Text.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/LayoutGroup.h"

MEMBERS(Text, text, font, size, leastSize, bold, italic, alignment, richText, wrap, cut,
        lineSpacing)

Global<int> Text::layouts;

namespace {
constexpr float kReadable = 12;
}

TextSettings Text::Settings() const {
  const Canvas* canvas = Canvas::RootOf(*this);
  return {.font = *font ? font->get()->font : nullptr,
          .size = size,
          .bold = bold,
          .italic = italic,
          .colour = {colour->r, colour->g, colour->b, 1},  // fading needs no new layout
          .alignment = alignment,
          .wrap = wrap,
          .cut = cut,
          .richText = richText,
          .lineSpacing = lineSpacing,
          .pixelsPerUnit = canvas ? canvas->PixelsPerUnit() : 1};
}

const TextLayout& Text::Layout() const {
  Vector2 area = RectTransform::Of(*this).Size();
  TextSettings settings = Settings();
  if (isLaidOut_ && settings == laidOutAs_) {
    if (area == laidOutIn_) return layout_;
    // Height alone then changes neither the line breaks nor the letter size, so the lines only
    // need moving.
    if (area.x == laidOutIn_.x && !cut && leastSize == 0) {
      layout_.MoveInto(area.y, settings);
      laidOutIn_ = area;
      return layout_;
    }
  }
  layout_ = TextLayout(*text, settings, area);
  laidOutIn_ = area;
  // Kept before the shrinking below, so that the next call compares the size asked for, not the
  // one that came out.
  laidOutAs_ = settings;
  auto shrinkWhile = [&](float least, auto tooLarge) {
    while (settings.size > least && tooLarge()) {
      // From 14.5 down to 12 the sizes are 13.5, 12.5 and 12.
      settings.size = std::max(settings.size - 1, least);
      layout_ = TextLayout(*text, settings, area);
    }
  };
  // Taken before any shrinking, so that a narrow rectangle doesn't reduce the wished width.
  wish_.x = layout_.preferredWidth;
  const float least = leastSize > 0 ? *leastSize : *size;
  const bool isPlaced = area.x > size;  // a rectangle that was not laid out yet is no reason
  // Once placed, long words may shrink a text of size 20 to 12 even with leastSize 0; one of size
  // 10 keeps its size.
  shrinkWhile(isPlaced ? std::min(least, kReadable) : least, [&] { return layout_.breaksWords; });
  wish_.y = layout_.preferredHeight;  // not less, where there is less at the moment
  shrinkWhile(least, [&] {
    const bool leavesOutLines = layout_.visibleCharacters + 1 < int(layout_.carets.size());
    return leavesOutLines || layout_.preferredHeight > area.y + 1;
  });
  isLaidOut_ = true;
  ++layouts;
  return layout_;
}

Vector2 Text::Wish() const {
  Layout();
  return wish_;
}

TextLayout Text::TryLayout(std::string_view other) const {
  return TextLayout(other, Settings(), RectTransform::Of(*this).Size());
}

void Text::OnChanged(const void* property) {
  if (property == &text) isLaidOut_ = false;
  if (property != &colour) LayoutGroup::MarkWish(RectTransform::Of(*this));
  Graphic::OnChanged(property);
}

void Text::BuildMesh(Triangles& mesh, Rect area) {
  const TextLayout& layout = Layout();
  // By whole pixels, so that the letters stay on them.
  float scale = laidOutAs_.pixelsPerUnit;
  Vector2 corner{std::round(area.x * scale) / scale, std::round(area.y * scale) / scale};
  mesh = layout.triangles;
  for (Vertex& vertex : mesh.vertices) {
    vertex.position += corner;
    // The layout was made with full alpha, so fading happens here: 200 at half alpha becomes 100.
    vertex.colour.a = uint8_t(float(vertex.colour.a) * std::clamp(colour->a, 0.0f, 1.0f));
  }
}
