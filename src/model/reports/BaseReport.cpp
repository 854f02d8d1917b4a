/*
 * Adds the base's place and ids to a report; what the record lacks keeps its default or becomes
 * empty.
 */
#include "model/reports/BaseReport.h"

#include "protocol/Reports.h"

BaseReport::BaseReport(const Server::Report& record) : Report(record) {
  if (!record.baseReport) return;
  if (record.baseReport->location) {
    Location = {float(record.baseReport->location->x), float(record.baseReport->location->y)};
  }
  mapTileId = record.baseReport->tileId.value_or("");
  baseId = record.baseReport->baseId.value_or("");
}
