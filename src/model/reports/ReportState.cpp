/*
 * Keeps the last page of reports that was pushed and lets one request run at a time.
 * RequestReports takes the Requesting status, and a later call waits in next_. LoadReports, or an
 * acknowledgement that was not handled, calls FinishRequest, which frees the status and starts the
 * waiting call.
 */
#include "model/reports/ReportState.h"

#include "engine/objects/Members.h"
#include "enums/ReportTypes.h"
#include "model/battles/BattleLogReport.h"
#include "model/notifications/NotificationState.h"
#include "model/reports/BaseReport.h"
#include "net/GameServer4X.h"

MEMBERS(ReportState)

Global<Event<ReportTypes, bool, int>> ReportState::_onUpdateReportState;
Global<Event<>> ReportState::BattleOpened;

void ReportState::OnEnable() {
  Listen(GameServer4X::_onUpdatePlayerReports, &ReportState::LoadReports);
}

void ReportState::ResetState() {
  // A request still waiting must not go out after the reset.
  next_ = {};
  opened_.clear();
  ForgetPages();
}

void ReportState::ForgetPages() {
  Reports.Clear();
  TotalReportCount.Clear();
}

Ref<Report> ReportState::LoadReport(const Server::Report& record, bool isDialog) {
  switch (record.type) {
    case ReportTypes::BattleLog:
    case ReportTypes::ArenaLog:
      return New<BattleLogReport>(record, isDialog);
    case ReportTypes::BaseSpawned:
      return New<BaseReport>(record);
    default:
      return New<Report>(record);
  }
}

void ReportState::LoadReports(const Server::UpdatePlayerReports& update) {
  ForgetPages();
  // Arena logs leave the badge alone.
  if (update.type != ReportTypes::ArenaLog) {
    NotificationState::SetUnseenNotifications(NotificationBadges::Report, update.newCount);
  }
  // Comes before the return below, because an update without a page ends the wait too.
  FinishRequest();
  if (update.type == ReportTypes()) return;  // it only counts the new ones
  Page& page = Reports[update.type];
  int place = update.start;
  // Places count from the start of the page: with a start of 20, the third report gets 22.
  for (const Server::Report& record : update.reports) page.Set(place++, LoadReport(record, false));
  TotalReportCount.Set(update.type, update.totalCount);
  _onUpdateReportState(update.type, update.requested, update.totalCount);
}

void ReportState::RequestReports(const Server::RequestPlayerReports& request,
                                 AckHandler acknowledged) {
  if (Status() == StateStatus::Requesting) {
    // Overwrites a call that waited before.
    next_ = {this, [this, request, acknowledged = std::move(acknowledged)] {
               RequestReports(request, acknowledged);
             }};
    return;
  }
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(request,
                     {this, [this, acknowledged = std::move(acknowledged)](int number, int status) {
                        // A handled request keeps the status until its reports arrive in
                        // LoadReports.
                        if (!IsHandled(status)) FinishRequest();
                        acknowledged(number, status);
                      }});
}

void ReportState::FinishRequest() {
  // Idle has to be set first, or the waiting call would only queue itself again.
  SetStatus(StateStatus::Idle);
  std::exchange(next_, {})();
}

void ReportState::MarkAsOpened(const std::string& battleLogId) {
  // Opening the same battle again raises no event.
  if (opened_.insert(battleLogId).second) BattleOpened();
}

void ReportState::MarkAsSeen() {
  Bindable<int>& count = NotificationState::UnseenNotifications[NotificationBadges::Report];
  // With nothing unseen, the server is not told.
  if (count < 1) return;
  count = 0;
  GameServer4X::Send(Server::NotifyPlayerReportsChecked());
}
