/*
 * Draws the caret and the selection between it and the anchor, at the places that the text's
 * layout gives. Show starts the blinking anew, so the caret is lit right after each move.
 */
#include "engine/widgets/InputCaret.h"

#include <cmath>

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Text.h"

MEMBERS(InputCaret)

void InputCaret::Show(int caret, int anchor) {
  caret_ = caret;
  anchor_ = anchor;
  movedAt_ = Clock::RealTime();
  lit_ = true;
  MarkVerticesChanged();
}

void InputCaret::OnUpdate() {
  constexpr double kBlink = 0.5;  // seconds
  // Lit for the first half of each second: 1.7 seconds after a move the rest is 0.7, so it is
  // dark.
  bool lit = std::fmod(Clock::RealTime() - movedAt_, 2 * kBlink) < kBlink;
  // The mesh is made again only when the light flips, not in each frame.
  if (std::exchange(lit_, lit) != lit) MarkVerticesChanged();
}

void InputCaret::BuildMesh(Triangles& mesh, Rect area) {
  if (!text) return;
  constexpr float kWidth = 2, kSelection = 0.3f;
  const TextLayout& layout = text->Layout();
  int last = int(layout.carets.size()) - 1;
  // The anchor may lie on either side of the caret, and both may lie beyond the text. Relies on
  // the layout having at least one caret.
  int first = std::clamp(std::min(caret_, anchor_), 0, last);
  int end = std::clamp(std::max(caret_, anchor_), 0, last);
  auto add = [&](int line, float from, float to, Colour shade) {
    const TextLayout::Line& row = layout.lines.at(std::size_t(line));
    mesh.AddRect({area.x + from, area.y + row.bottom, to - from, row.height}, {}, shade);
  };
  Colour selection = *colour;
  selection.a *= kSelection;
  for (int line = layout.carets[first].line; first < end && line <= layout.carets[end].line;
       ++line) {
    const TextLayout::Line& row = layout.lines.at(std::size_t(line));
    // The first line starts at its caret and the last ends at its own; lines between are covered
    // whole.
    float from = line == layout.carets[first].line ? layout.carets[first].x : row.left;
    float to = line == layout.carets[end].line ? layout.carets[end].x : row.left + row.width;
    add(line, from, to, selection);
  }
  const TextLayout::Caret& at = layout.carets[std::clamp(caret_, 0, last)];
  if (lit_) add(at.line, at.x, at.x + kWidth, *colour);
}
