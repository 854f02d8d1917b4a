#pragma once

#include <string>

#include "engine/objects/Content.h"

/// One of the layers that content/sorting_layers.json names, from back to front: everything of a
/// layer is drawn before the next one. The first is where things are that name none.
struct SortingLayer {
  int place = 0;

  /// Throws for a name that the list doesn't have.
  static SortingLayer Named(std::string_view name);

  constexpr auto operator<=>(const SortingLayer&) const = default;
};

template <>
struct Content<SortingLayer> : ContentOfValue<SortingLayer> {};
