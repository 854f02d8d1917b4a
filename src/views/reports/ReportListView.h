#pragma once

#include "views/ReportView.h"

struct BattleLogDisplayDialogData;

/// A page of a longer list of reports. From a battle the player steps to the others of the page,
/// and beyond its ends to the pages around it.
class ReportListView : public DynamicListView<ReportView> {
 public:
  // To be set before the reports.
  int firstPlace = 0;  ///< of the first one in the whole list
  int totalCount = 0;  ///< in the whole list; 0 where it is not known
  Callback<void()> previousPage, nextPage;

 protected:
  void ProcessView(ReportView& view, int index) override;

 private:
  void GetBattleLogIds(BattleLogDisplayDialogData& page) const;
};
