#pragma once

#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/ScrollView.h"

/// Finds out which rows of a long list are in sight, so that only those need to exist: the layout's
/// padding takes the room of the others. How long a row is, is known once it has been seen, and
/// guessed before that.
class ScrollWindow {
 public:
  /// `row` is one like those that will come.
  ScrollWindow(ScrollView& scroll, LayoutGroup& layout, const RectTransform& row);

  /// There are other rows, so many. Those in sight are the last ones, or follow from where the list
  /// is scrolled.
  void Restart(int rows, bool atEnd = false);
  /// There are so many now, and those that were in sight still are: they stand so many places
  /// later.
  void Move(int rows, int by);
  /// The list was scrolled, and the layout has the rows from First() on. False where it still needs
  /// no others.
  bool Update();

  /// Of a row, in the content's space.
  Rect PlaceOf(int row) const;

  int First() const { return first_; }
  int Count() const { return count_; }

 private:
  using Axis = float Vector2::*;

  int PerLine() const;
  float Spacing() const;
  void Measure();
  bool Choose(bool atEnd = false);
  void Place() const;
  float Scrolled() const;

  const Handle<ScrollView> scroll_;
  const Handle<LayoutGroup> layout_;
  const Axis axis_;
  const Padding edges_;
  float guess_;
  // Lines are rows, or those of a grid. Each has the space behind it.
  std::vector<float> lengths_;
  double start_ = 0, all_ = 0;  // where the first line in sight begins, and where the last one ends
  int perLine_ = 1;             // changes with the width of a grid
  int lines_ = 0;               // in sight
  int rows_ = 0, first_ = 0, count_ = 0;
};
