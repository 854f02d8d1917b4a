#pragma once

#include "engine/widgets/GridLayout.h"

/// Lets the cells of a grid fill an area without a remainder: their size changes a little, and what
/// is left goes between and around them.
///
///   "gridFit": { "grid": "cards", "area": "view", "bestFit": true }
struct GridFit {
  Handle<GridLayout> grid;
  Handle<RectTransform> area;
  /// How much smaller or larger than in the scene the cells may be.
  float minCellScale = 0.9f, maxCellScale = 1.1f;
  /// How much smaller the spacing may be.
  Vector2 lessSpacing;
  /// Where what is left is spread. Unless `bestFit` is on, the height also decides the size of the
  /// cells, or else the width.
  bool fitToHorizontal = true, fitToVertical = true;
  /// The cells are as large as their number allows, and change with it.
  bool bestFit = false;

  bool IsOn() const { return grid && area; }
  /// Remembers the scene's cells, from which every fit begins.
  void Start();
  void Fit(int items);

 private:
  struct Cells {
    float count, size;  // along one direction
  };
  float BestWidth(int items, Vector2 room, Vector2 spacing) const;
  Cells BestCells(float start, float room, float spacing) const;

  Vector2 startSize_, startSpacing_;
};
