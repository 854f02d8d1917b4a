#pragma once

#include "engine/widgets/LayoutGroup.h"

/// Places the children in cells of one size, row by row.
class GridLayout : public LayoutGroup {
 public:
  enum class Constraint {
    Flexible,  ///< as many columns as the width has room for
    FixedColumns,
    FixedRows
  };

  Property<Vector2> cellSize{this, {100, 100}};
  Property<Vector2> spacing{this};
  Property<Constraint> constraint{this, Constraint::Flexible};
  /// Of columns or rows, where they are fixed.
  Property<int> constraintCount{this, 2};

  /// So many cells stand beside each other.
  int Columns() const;

 protected:
  float Measure(Axis axis) const override;
  void Arrange(Axis axis, float room) override;
};
