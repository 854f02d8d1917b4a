/*
 * Copies a record and adds labels and images from its kind's definition, if any.
 */
#include "model/reports/Report.h"

#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "protocol/Reports.h"

Report::Report(const Server::Report& record)
    : Type(record.type),
      TimeStamp(record.timeStamp),
      ID(record.reportId.value_or("")),
      Read(record.read) {
  const Ref<ReportDefinition> kind = GameDefinitions::Reports[Type];
  // An unknown kind keeps both maps empty.
  if (!kind) return;
  Labels = kind->Labels;
  Images = kind->Images;
}
