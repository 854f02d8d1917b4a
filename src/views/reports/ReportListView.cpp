/*
 * Fills a page with report views and gives every battle among them its index, the total count and
 * the callbacks for stepping to its neighbours, whose ids are collected only when
 * GetBattleLogIds() is called.
 */
#include "views/reports/ReportListView.h"

#include "views/reports/BattleLogReportView.h"

MEMBERS(ReportListView)

void ReportListView::ProcessView(ReportView& view, int index) {
  auto* battle = dynamic_cast<BattleLogReportView*>(&view);
  if (!battle) return;
  battle->SetBattleRequest(index, totalCount, {this, &ReportListView::GetBattleLogIds},
                           previousPage, nextPage);
}

/// Without battles, while the page changes for example, the former ones stay.
void ReportListView::GetBattleLogIds(BattleLogDisplayDialogData& page) const {
  std::vector<std::string> ids;
  // Reports of other kinds are passed over.
  for (const Ref<Report>& report : Items()) {
    if (const auto battle = RefCast<BattleLogReport>(report)) {
      ids.push_back(battle->battleLogId.value_or(""));
    }
  }
  if (ids.empty()) return;
  page.logIds = std::move(ids);
  page.logBaseIndex = firstPlace;
}
