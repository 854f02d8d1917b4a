#pragma once

/// What the rules by which cards are sorted are made of.
namespace CardOrder {

/// Less than, equal to or greater than 0.
template <class T>
int Compare(const T& a, const T& b) {
  return int(b < a) - int(a < b);
}

}  // namespace CardOrder
