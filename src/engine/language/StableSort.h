#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

/// The order in which `count` things stand once sorted. `before` tells whether the one thing goes
/// before the other; every answer is survived, also answers that contradict each other.
std::vector<std::uint32_t> StableOrder(std::size_t count, void* rules,
                                       bool (*before)(void* rules, std::uint32_t, std::uint32_t));

/// Sorts a list; things that compare alike keep their order. `compare` either tells whether the
/// first goes before the second, or gives less than, equal to or greater than 0. An error in it
/// leaves the list as it was.
template <class List, class Compare>
void StableSort(List& list, Compare compare) {
  using Item = std::remove_reference_t<decltype(list[0])>;
  struct Rules {
    List& list;
    Compare& compare;
  } rules{list, compare};
  auto before = [](void* context, std::uint32_t a, std::uint32_t b) -> bool {
    auto& [list, compare] = *static_cast<Rules*>(context);
    const Item& first = list[a];
    const Item& second = list[b];
    if constexpr (std::is_same_v<decltype(compare(first, second)), bool>) {
      return compare(first, second);
    } else {
      return compare(first, second) < 0;
    }
  };

  std::vector<Item> sorted;
  sorted.reserve(list.size());
  for (std::uint32_t i : StableOrder(list.size(), &rules, before)) {
    sorted.push_back(std::move(list[i]));
  }
  for (std::size_t i = 0; i < sorted.size(); ++i) list[i] = std::move(sorted[i]);
}

template <class List>
void StableSort(List& list) {
  StableSort(list, [](const auto& a, const auto& b) -> bool { return a < b; });
}
