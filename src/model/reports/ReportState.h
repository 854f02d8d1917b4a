#pragma once

#include <set>

#include "core/DictionaryWithDefault.h"
#include "core/DictionaryWithNew.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/reports/Report.h"
#include "net/AckHandler.h"

namespace Server {
struct RequestPlayerReports;
struct UpdatePlayerReports;
}  // namespace Server

/// The page of the report inbox that the server has sent last.
class ReportState : public ServerStateBase<ReportState> {
 public:
  /// By their places in the server's whole list.
  using Page = DictionaryWithDefault<int, Ref<Report>>;

  DictionaryWithNew<ReportTypes, Page> Reports;
  DictionaryWithDefault<ReportTypes, int> TotalReportCount;  // of those that have a page
  bool HasReportCount(ReportTypes type) const { return TotalReportCount[type] > 0; }

  /// With the page's kind, whether it was asked for, and how many reports there are of that kind.
  static Global<Event<ReportTypes, bool, int>> _onUpdateReportState;

  /// The player reads about a battle, by its id: its report is new no more.
  void MarkAsOpened(const std::string& battleLogId);
  bool WasOpened(const std::string& battleLogId) const { return opened_.contains(battleLogId); }
  static Global<Event<>> BattleOpened;

  /// Made as its kind asks for. `isDialog` is for battles that a dialog lists.
  static Ref<Report> LoadReport(const Server::Report& record, bool isDialog);

  /// One page at a time, since the server does not say which request it answers. Of those that come
  /// while another one is awaited, the last has its turn then, and nobody hears of the others.
  void RequestReports(const Server::RequestPlayerReports& request, AckHandler acknowledged = {});
  /// The player has looked into the inbox.
  void MarkAsSeen();

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void LoadReports(const Server::UpdatePlayerReports& update);
  void ForgetPages();
  void FinishRequest();

  Callback<void()> next_;
  std::set<std::string> opened_;  // in this session; the server may not know of it yet
};
