/*
 * Keeps a length for each line, guessed until Measure reads the real one, and works out from their
 * sums which rows should exist and how much padding replaces the others. Restart goes back to
 * guesses, Move shifts the known lengths, and Update measures before it chooses, because the
 * choice rests on those lengths. start_ is the sum of the lengths before the first line and all_
 * that of the whole list, so whoever changes a length or first_ must keep both in step.
 */
#include "ui/lists/ScrollWindow.h"

#include <algorithm>
#include <numeric>

#include "engine/language/Numbers.h"
#include "engine/widgets/GridLayout.h"
#include "engine/widgets/LinearLayout.h"

ScrollWindow::ScrollWindow(ScrollView& scroll, LayoutGroup& layout, const RectTransform& row)
    : scroll_(&scroll),
      layout_(&layout),
      axis_(scroll.vertical ? &Vector2::y : &Vector2::x),
      edges_(*layout.padding) {
  const auto* grid = dynamic_cast<const GridLayout*>(&layout);
  // Includes the spacing, as measured lengths do, so that both can stand in the same sums.
  guess_ = (grid ? *grid->cellSize : row.Size()).*axis_ + Spacing();
}

int ScrollWindow::PerLine() const {
  const auto* grid = dynamic_cast<const GridLayout*>(layout_.get());
  return grid ? std::max(grid->Columns(), 1) : 1;
}

float ScrollWindow::Spacing() const {
  if (auto* grid = dynamic_cast<const GridLayout*>(layout_.get())) return (*grid->spacing).*axis_;
  auto* line = dynamic_cast<const LinearLayout*>(layout_.get());
  return line ? float(*line->spacing) : 0;
}

void ScrollWindow::Restart(int rows, bool atEnd) {
  // Rounds up: 10 rows at 3 per line make 4 lines, the last with one row.
  const int perLine = perLine_ = PerLine(), lines = (rows + perLine - 1) / perLine;
  lengths_.assign(std::size_t(lines), guess_);
  all_ = double(guess_) * lines;
  // Choose walks on from this line, so start_ must be the sum up to exactly here.
  const int line = std::min(first_ / perLine, lines);
  first_ = line * perLine;
  start_ = double(guess_) * line;
  rows_ = rows;
  Choose(atEnd);
}

void ScrollWindow::Move(int rows, int by) {
  const int lines = (rows + perLine_ - 1) / perLine_, further = by / perLine_;
  const std::vector<float> before =
      std::exchange(lengths_, std::vector(std::size_t(lines), guess_));
  // With one row per line, a `by` of -2 drops the first two lengths and puts the third at the
  // front.
  for (int i = std::max(-further, 0); i < int(before.size()) && i + further < lines; ++i) {
    lengths_[std::size_t(i + further)] = before[std::size_t(i)];
  }
  // Cut down first, or the upper bound of the clamp could fall below 0.
  lines_ = std::min(lines_, lines);
  const int line = std::clamp(first_ / perLine_ + further, 0, lines - lines_);
  start_ = std::accumulate(lengths_.begin(), lengths_.begin() + line, 0.0);
  all_ = std::accumulate(lengths_.begin() + line, lengths_.end(), start_);
  rows_ = rows;
  first_ = line * perLine_;
  count_ = std::min(lines_ * perLine_, rows - first_);
  Place();
}

bool ScrollWindow::Update() {
  if (PerLine() == perLine_) {
    Measure();
    return Choose();
  }
  // Restart overwrites both, so they are kept to tell whether the rows changed.
  const int first = first_, count = count_;
  Restart(rows_);
  return first != first_ || count != count_;
}

void ScrollWindow::Measure() {
  const auto& children = layout_->Children();
  // It has just been switched on, and still names the rows from before.
  if (std::ranges::any_of(children, [](const auto& row) { return !row; })) return;
  const std::size_t perLine = std::size_t(perLine_), first = std::size_t(first_) / perLine;
  for (std::size_t i = 0; i * perLine < children.size() && first + i < lengths_.size(); ++i) {
    const float length = children[i * perLine]->Size().*axis_ + Spacing();
    // Takes the difference before the old length is lost: 50 guessed and 80 measured adds 30.
    // start_ stays, since only lines from the first one on are measured.
    all_ += double(length) - lengths_[first + i];
    lengths_[first + i] = length;
  }
}

bool ScrollWindow::Choose(bool atEnd) {
  const int perLine = perLine_, lines = int(lengths_.size());
  const double size = RectTransform::Of(*scroll_).Size().*axis_;
  const double last = all_ - size, from = atEnd ? last : std::min<double>(Scrolled(), last);
  const double to = from + size;
  int line = first_ / perLine;
  auto length = [&](int at) { return double(lengths_[std::size_t(at)]); };
  while (line > 0 && start_ > from) start_ -= length(--line);
  while (line + 1 < lines && start_ + length(line) <= from) start_ += length(line++);
  if (line > 0) start_ -= length(--line);  // one more at each end, for what moves fast

  int end = line;
  for (double at = start_; end < lines && at < to; ++end) at += length(end);
  // Never fewer than before: no row comes or goes while the list is scrolled.
  lines_ = std::min(std::max(end + 1 - line, lines_), lines);
  while (line + lines_ > lines) start_ -= length(--line);

  // The last line may be partly filled: of 10 rows at 3 per line, two lines from row 6 on hold 4.
  const int first = line * perLine, count = std::min(lines_ * perLine, rows_ - first);
  const bool isOther = first != first_ || count != count_;
  first_ = first;
  count_ = count;
  // Also needed where the rows are the same, since Measure may have changed the sums.
  Place();
  return isOther;
}

void ScrollWindow::Place() const {
  double behind = all_ - start_;
  const int line = first_ / perLine_;
  for (int i = 0; i < lines_; ++i) behind -= lengths_[std::size_t(line + i)];
  // Starts from the scene's padding and not the current one, which would grow with each call.
  Padding padding = edges_;
  const bool isVertical = axis_ == &Vector2::y;
  (isVertical ? padding.top : padding.left) += RoundToInt(start_);
  (isVertical ? padding.bottom : padding.right) += RoundToInt(std::max(behind, 0.0));
  layout_->padding = padding;
}

Rect ScrollWindow::PlaceOf(int row) const {
  const int line = row / perLine_, seen = first_ / perLine_;
  double start = start_;
  for (int i = seen; i < line; ++i) start += lengths_[std::size_t(i)];
  for (int i = line; i < seen; ++i) start -= lengths_[std::size_t(i)];
  // The spacing belongs to the line's length but not to the row itself.
  const float length = lengths_.at(std::size_t(line)) - Spacing();
  Rect place = RectTransform::Of(*layout_).LocalRect();
  if (axis_ == &Vector2::y) {
    // y grows upwards and names the lower edge: with the top at 0, a padding of 10, a start of 100
    // and a length of 40, it is -150.
    place.y = place.Max().y - float(edges_.top) - float(start) - length;
    place.height = length;
  } else {
    place.x += float(edges_.left) + float(start);
    place.width = length;
  }
  return place;
}

/// How far the first row has gone past the start of what is in sight.
float ScrollWindow::Scrolled() const {
  const RectTransform &view = RectTransform::Of(*scroll_), &content = RectTransform::Of(*layout_);
  const Matrix4 toView = view.LocalToWorld().Inverse() * content.LocalToWorld();
  const Rect area = view.LocalRect(), rows = content.LocalRect();
  if (axis_ == &Vector2::y) return toView.Point(rows.Max()).y - area.Max().y - float(edges_.top);
  return area.Min().x - toView.Point(rows.Min()).x - float(edges_.left);
}
