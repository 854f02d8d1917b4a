#pragma once

#include "engine/math/Vector2.h"
#include "model/reports/Report.h"

/// A base has appeared on the map.
class BaseReport : public Report {
 public:
  explicit BaseReport(const Server::Report& record);

  Vector2 Location;
  std::string mapTileId, baseId;
};
