#pragma once

#include "enums/BattleReportTypes.h"
#include "enums/ReportTypes.h"
#include "model/reports/ReportInboxPageParameters.h"
#include "net/AckHandler.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/GuiPageData.h"
#include "views/activity/ActivityLogEntryView.h"
#include "views/activity/ActivityLogFilterEntryView.h"
#include "views/reports/ReportListView.h"

class InputField;
class ServerContent;
class SubPages;
namespace Server {
struct ToastLogResult;
}

/// s_menu_report_inbox: the player's battles, those of his alliance, the bases that have appeared
/// on the map, and all the news that he has had, page by page. The server has the lists, and
/// filters them.
class ReportInboxPage : public GuiPageContent {
 public:
  enum class Tabs { Battles, AllianceBattles, Bases, Activity };

  Handle<SubPages> tabs;  ///< in the order of Tabs
  Handle<ServerContent> content;
  Handle<ReportListView> reports;
  Handle<DynamicListView<ActivityLogEntryView>> activity;

  /// Shows the filters of the tab. While it is off, nothing is left out.
  Handle<Toggle> filterToggle;
  Handle<InputField> playerNameInput, xInput, yInput;
  Handle<ItemViewBase> battleTypePrefab;  ///< of an entry in the dialog that offers them
  Handle<ActivityLogFilterListView> activityFilters;

  int reportsPerPage = 10;
  int reportRequestLimit = 50;  ///< of the activity log

  Bindable<int> CurrentPage{1}, PageCount;  // from 1
  Bindable<std::string> Position;           ///< "2 / 5"
  Bindable<bool> HasPages;                  ///< more than one
  Bindable<bool> ShowsActivity, CanFilter, FiltersBattles, FiltersActivity;
  Bindable<std::string> NothingHint;  ///< where there is no report
  Bindable<BattleReportTypes> BattleReportTypeSelection{BattleReportTypes::All};

  /// After the last page comes the first, and the other way round.
  void NextPage() { Fill(CurrentPage < PageCount ? CurrentPage + 1 : 1); }
  void PreviousPage() { Fill(CurrentPage > 1 ? CurrentPage - 1 : *PageCount); }
  void OnBattleReportTypePressed();
  /// What the player has entered counts from now on.
  void OnFilterButtonPressed();

 protected:
  void OnEnable() override;
  void OnPause(bool paused) override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  Tabs Tab() const;
  ReportTypes CurrentType() const;
  void OpenTab();

  void FilterFor(const ReportInboxPageParameters& wanted);
  void OnFilterSwitched(bool on);
  void ShowFilters();
  void ResetBattleFilters();

  void Fill(int page);
  void Ask();
  void Send(const AckHandler& answered);
  void RequestReports(const AckHandler& answered);
  void RequestActivityLog(const AckHandler& answered);
  void OnReportUpdate(ReportTypes type, bool requested, int total);
  void RefreshPage();
  void OnActivityLog(const Server::ToastLogResult& result);
  void OnTilesChanged();
  void ShowReports();
  void ShowPosition(int total);
  void ReopenBattle();

  ReportInboxPageParameters filter_;  // of battles, as it was applied last
  std::vector<Ref<Report>> page_;
  GuiPageData reading_;  // the battle that was open when the player went away
};
