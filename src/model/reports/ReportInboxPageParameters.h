#pragma once

#include <optional>
#include <string>

#include "model/map/IntVector2.h"

/// Which battle reports the inbox lists: those against one player, or of one place.
struct ReportInboxPageParameters {
  std::string FilterName{};
  std::optional<IntVector2> FilterLocation{};

  bool operator==(const ReportInboxPageParameters&) const = default;
};
