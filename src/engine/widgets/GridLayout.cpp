/*
 * Gives each child a cell by its index, row by row. Measure and Arrange both rely on Columns, so
 * that size and places agree.
 */
#include "engine/widgets/GridLayout.h"

#include <algorithm>

#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"

using Constraint = GridLayout::Constraint;

MEMBERS(GridLayout, cellSize, spacing, constraint, constraintCount)
ENUM_MEMBERS(Constraint, Flexible, FixedColumns, FixedRows)

int GridLayout::Columns() const {
  int count = int(Children().size()), fixed = std::max(*constraintCount, 1);
  if (*constraint == Constraint::FixedColumns) return fixed;
  // Rounds up: 7 children in 3 rows take 3 columns. Without children this is 0, so the callers
  // that divide by it raise it to 1.
  if (*constraint == Constraint::FixedRows) return (count + fixed - 1) / fixed;
  float room = RectTransform::Of(*this).Size().x - float(padding->left + padding->right);
  float step = cellSize->x + spacing->x;
  // The last column needs no spacing after it, so one is added to the room: 320 with cells of 100
  // and a spacing of 10 gives 330 / 110 = 3 columns.
  return step > 0 ? std::max(ToInt((room + spacing->x + 0.001f) / step), 1) : std::max(count, 1);
}

float GridLayout::Measure(Axis axis) const {
  int count = int(Children().size()), columns = std::max(Columns(), 1);
  int cells = axis == &Vector2::x ? columns : (count + columns - 1) / columns;
  return float(cells) * (*cellSize).*axis + float(std::max(cells - 1, 0)) * (*spacing).*axis;
}

void GridLayout::Arrange(Axis axis, float room) {
  int columns = std::max(Columns(), 1);
  float start = Before(axis, room - Measure(axis)), step = (*cellSize + *spacing).*axis;
  for (int i = 0; i < int(Children().size()); ++i) {
    int cell = axis == &Vector2::x ? i % columns : i / columns;
    PlaceChild(*Children()[std::size_t(i)], axis, start + float(cell) * step, (*cellSize).*axis);
  }
}
