/*
 * Sizes the cells of a grid to its area, then spreads the leftover room over gaps and edges. Start
 * has to run before Fit, which scales from the size and spacing kept there. Fit picks a cell
 * through BestWidth or BestCells, derives columns and rows from it, and writes everything back to
 * the grid.
 */
#include "ui/lists/GridFit.h"

#include <algorithm>
#include <limits>

#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"

MEMBERS(GridFit, grid, area, minCellScale, maxCellScale, lessSpacing, fitToHorizontal,
        fitToVertical, bestFit)

void GridFit::Start() {
  startSize_ = *grid->cellSize;
  startSpacing_ = *grid->spacing;
}

void GridFit::Fit(int items) {
  // Taken from the starting spacing, not the grid's present one, which an earlier Fit may have
  // widened.
  const Vector2 room = area->Size(), least = startSpacing_ - lessSpacing;
  const Vector2 spacing{std::max(least.x, 0.0f), std::max(least.y, 0.0f)};
  auto countOf = [&](float Vector2::*axis, Vector2 cell) {
    return room.*axis / (spacing.*axis + cell.*axis);
  };
  Vector2 cell, count;
  if (bestFit) {
    cell = startSize_ * BestWidth(items, room, spacing) / startSize_.x;
    count = {countOf(&Vector2::x, cell), countOf(&Vector2::y, cell)};
  } else if (fitToVertical) {
    const Cells rows = BestCells(startSize_.y, room.y, spacing.y);
    // The count stays that of the full size, so the cells end up slightly smaller than their
    // share.
    cell = startSize_ * rows.size / startSize_.y - Vector2{1, 1};
    count = {countOf(&Vector2::x, cell), rows.count};
  } else {
    const Cells columns = BestCells(startSize_.x, room.x, spacing.x);
    cell = startSize_ * columns.size / startSize_.x - Vector2{1, 1};
    count = {columns.count, countOf(&Vector2::y, cell)};
  }
  grid->cellSize = cell;

  const int columns = ToInt(count.x), rows = ToInt(count.y);
  Vector2 gaps = *grid->spacing;
  Padding edges = *grid->padding;
  if (fitToHorizontal) {
    // There is one gap more than columns, as both edges get one too: 320 wide with 3 columns of 80
    // leaves 80 / 4 = 20.
    gaps.x = (room.x - float(columns) * cell.x) / (float(columns) + 1);
    edges.left = edges.right = ToInt(gaps.x);
  }
  if (fitToVertical) {
    gaps.y = (room.y - float(rows) * cell.y) / (float(rows) + 1);
    edges.top = edges.bottom = ToInt(gaps.y);
  }
  grid->spacing = gaps;
  grid->padding = edges;
  using Constraint = GridLayout::Constraint;
  if (*grid->constraint == Constraint::FixedRows) grid->constraintCount = rows;
  if (*grid->constraint == Constraint::FixedColumns) grid->constraintCount = columns;
}

/// Of cells that keep their shape and show all items at once, if they may become that small.
float GridFit::BestWidth(int items, Vector2 room, Vector2 spacing) const {
  const Vector2 smallest = startSize_ * minCellScale, largest = startSize_ * maxCellScale;
  const int rows = ToInt(room.y / (spacing.y + smallest.y));
  const int columns = ToInt(room.x / (spacing.x + smallest.x));
  int inRow = items;
  // Halves the row, rounding up so that no item is lost: 7 items with room for 4 columns become 4
  // in a row.
  for (int i = 0; i < rows && inRow > columns; ++i) inRow = inRow / 2 + inRow % 2;

  // Without items only the limits below decide.
  float width = inRow > 0 ? room.x / float(inRow) - spacing.x : std::numeric_limits<float>::max();
  for (Vector2 limit : {room, largest}) {
    // A height limit counts as the width it allows: for 100 x 50 cells, a height of 100 allows
    // 200.
    const float widest = std::min(limit.x, limit.y * startSize_.x / startSize_.y);
    width = std::min(width, widest);
  }
  return width;
}

/// The whole size that leaves the smallest part of a cell over.
GridFit::Cells GridFit::BestCells(float start, float room, float spacing) const {
  // Stays the result if the scales leave no size to try.
  Cells best{room / start, start};
  float least = std::numeric_limits<float>::max();
  const int last = ToInt(maxCellScale * start);
  for (int size = ToInt(minCellScale * start); size <= last; ++size) {
    const float count = room / (float(size) + spacing), left = count - std::trunc(count);
    // On a tie the smaller size stays: in 100 without spacing, 20 and 25 both leave nothing, and
    // 20 wins.
    if (left >= least) continue;
    best = {count, float(size)};
    least = left;
  }
  return best;
}
