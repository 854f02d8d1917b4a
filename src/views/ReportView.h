#pragma once

#include "model/reports/Report.h"
#include "ui/lists/DynamicListView.h"

/// A line of the report inbox. Those of particular kinds derive from it.
class ReportView : public ItemView<Ref<Report>> {
 public:
  Bindable<std::int64_t> TimeStamp;  // in milliseconds since 1970
  Bindable<ReportTypes> ReportType;
  Bindable<bool> Read;

  void Refresh() override;
};
