/*
 * Copies a report's time, kind and read mark into bindables for the scene.
 */
#include "views/ReportView.h"

#include "enums/ReportTypes.h"

MEMBERS(ReportView, TimeStamp, ReportType, Read)

void ReportView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  TimeStamp = Item()->TimeStamp;
  ReportType = Item()->Type;
  Read = Item()->Read;
}
