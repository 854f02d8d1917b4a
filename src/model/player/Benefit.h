#pragma once

#include <optional>

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"

enum class Strings : std::int32_t;

/// One line in a list of rewards: an amount of a resource, or anything else that has an icon, a
/// title and a description.
struct Benefit {
  explicit(false) Benefit(const ResourceAmount& resource) : Resource(resource) {}
  Benefit(std::int32_t icon, Strings title, Strings description);

  std::optional<ResourceAmount> Resource;
  // Of what is no resource.
  LabelMap Labels;
  ImageMap Images;

  /// For lists: what is no resource comes first.
  int CompareTo(const Benefit* other) const;
};
