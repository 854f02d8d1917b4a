/*
 * Keeps items in the order they were added and drops from the front whenever there are more than
 * the limit. Both adding and lowering the limit go through Shrink: with five items, a new limit of
 * 2 drops the oldest three.
 */
#pragma once

#include <algorithm>
#include <deque>
#include <limits>

/// A list that forgets its oldest items when it grows past its limit.
template <class Item>
class LimitedSizeList {
 public:
  using value_type = Item;
  using const_iterator = typename std::deque<Item>::const_iterator;

  explicit LimitedSizeList(int maxSize = std::numeric_limits<int>::max()) : maxSize_(maxSize) {}

  void Add(Item item) {
    items_.push_back(std::move(item));
    Shrink();
  }
  /// At least 1.
  void EnforceNewMaxSize(int maxSize) {
    maxSize_ = std::max(maxSize, 1);
    Shrink();
  }

  std::size_t size() const { return items_.size(); }
  bool empty() const { return items_.empty(); }
  // Index 0 is the oldest item; an index past the end throws std::out_of_range.
  const Item& operator[](std::size_t index) const { return items_.at(index); }
  const_iterator begin() const { return items_.begin(); }
  const_iterator end() const { return items_.end(); }

 private:
  // The constructor takes a limit of 0 or less as it is. Counting it as 0 ends the loop at an
  // empty list, where pop_front would be undefined.
  void Shrink() {
    while (static_cast<int>(items_.size()) > std::max(maxSize_, 0)) items_.pop_front();
  }

  std::deque<Item> items_;
  int maxSize_;
};
