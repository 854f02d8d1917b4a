#pragma once

#include <concepts>
#include <type_traits>
#include <typeinfo>

#include "engine/values/Ref.h"
#include "net/NetworkItem.h"

/// What lists and views ask about an item, whether it is a model object, a definition or a value of
/// an enumeration.
namespace items {

template <class Item>
concept RefersToThing = requires(const Item& item) {
  *item;
  bool(item);
};

template <class Item>
struct ClassOf {
  using type = Item;
};
template <RefersToThing Item>
struct ClassOf<Item> {
  using type = std::remove_cvref_t<decltype(*std::declval<const Item&>())>;
};
template <class Item>
using Class = typename ClassOf<Item>::type;

template <class Item>
bool IsMissing(const Item& item) {
  if constexpr (RefersToThing<Item>) return !item;
  return false;
}

/// The item's own class, which may derive from that of the others.
template <class Item>
const std::type_info& TypeOf(const Item& item) {
  if constexpr (RefersToThing<Item>) {
    if (!item) return typeid(Class<Item>);
    const auto& thing = *item;
    return typeid(thing);
  } else {
    return typeid(Item);
  }
}

template <class Thing>
concept ComparesItself = requires(const Thing& thing) {
  thing.CompareTo(&thing) < 0;
};
/// Things with a CompareTo, or a static Compare for two of them, have an order of their own.
template <class Thing>
concept Sorts = ComparesItself<Thing> || requires(const Thing& thing) {
  Thing::Compare(thing, thing) < 0;
};

template <Sorts Thing>
int CompareThings(const Thing& a, const Thing& b) {
  if constexpr (ComparesItself<Thing>) {
    return a.CompareTo(&b);
  } else {
    return Thing::Compare(a, b);
  }
}

/// By their own order, where missing things come first, or as plain values are ordered.
template <class Item>
int Compare(const Item& a, const Item& b) {
  if constexpr (RefersToThing<Item>) {
    return a && b ? CompareThings(*a, *b) : int(bool(a)) - int(bool(b));
  } else if constexpr (Sorts<Item>) {
    return CompareThings(a, b);
  } else {
    return int(b < a) - int(a < b);
  }
}

/// Things that are made anew with their news tell by an IsSameThing of their own that they are
/// still the same; the server's records are known by their id.
template <class Thing>
bool IsSame(const Thing& a, const Thing& b) {
  if constexpr (requires { a.IsSameThing(b); }) {
    return a.IsSameThing(b);
  } else if constexpr (requires { a.id == b.id; }) {
    return a.id == b.id;
  } else if constexpr (std::equality_comparable<Thing>) {
    return a == b;
  } else {
    return &a == &b;
  }
}

/// Also where there are news of it: a stock of which less is left is the same.
template <class Item>
bool IsSameItem(const Item& a, const Item& b) {
  if constexpr (RefersToThing<Item>) {
    return a == b || (a && b && IsSame(*a, *b));
  } else {
    return IsSame(a, b);
  }
}

template <class Item>
bool IsBusy(const Item& item) {
  if constexpr (std::is_base_of_v<NetworkItem, Class<Item>>) return item && item->NetworkBusy;
  return false;
}

}  // namespace items
