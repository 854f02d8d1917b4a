/*
 * Keeps a paged inbox in step with the server: tab and filters decide what is asked for, and one
 * page of the answer is shown. A change of tab, page or applied filter ends in Fill, which empties
 * the lists and asks; Send then picks the request by ShowsActivity. Answers arrive in
 * OnReportUpdate or OnActivityLog, which fill the list and count the pages. CurrentPage, filter_
 * and the selected type must be set before Fill, since the requests read them.
 */
#include "events/reports/ReportInboxPage.h"

#include <algorithm>

#include "engine/language/NumberText.h"
#include "engine/language/Trim.h"
#include "engine/widgets/InputField.h"
#include "enums/BattleReportContextTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/NotificationCategories.h"
#include "enums/Strings.h"
#include "model/map/MapData.h"
#include "model/reports/BaseReport.h"
#include "model/reports/BaseReportTiles.h"
#include "model/reports/ReportState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/SessionEvents.h"
#include "protocol/Reports.h"
#include "protocol/Toasts.h"
#include "texts/StringTable.h"
#include "ui/lists/SortFilterDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"
#include "views/reports/BattleLogReportView.h"

MEMBERS(ReportInboxPage, tabs, content, reports, activity, filterToggle, playerNameInput, xInput,
        yInput, battleTypePrefab, activityFilters, reportsPerPage, reportRequestLimit, CurrentPage,
        PageCount, Position, HasPages, ShowsActivity, CanFilter, FiltersBattles, FiltersActivity,
        NothingHint, BattleReportTypeSelection, NextPage, PreviousPage, OnBattleReportTypePressed,
        OnFilterButtonPressed)

LIST(ReceivedActivityListView, ActivityLogEntryView)

namespace {

/// The base that a report speaks of has left the map.
bool IsGone(const Ref<Report>& report) {
  // A report that is not of a base, or whose tile is not found, counts as not gone and stays in
  // the list.
  const auto base = RefCast<BaseReport>(report);
  const Ref<Tile> tile = base ? BaseReportTiles::Instance->Find(base->Location) : nullptr;
  return tile && !tile->FindTileBase();
}

}  // namespace

void ReportInboxPage::OnEnable() {
  reports->previousPage = {this, &ReportInboxPage::PreviousPage};
  reports->nextPage = {this, &ReportInboxPage::NextPage};
  Listen(tabs->Current.Changed, &ReportInboxPage::OpenTab);
  Listen(filterToggle->onValueChanged, &ReportInboxPage::OnFilterSwitched);
  Listen(activityFilters->FilterChanged, [this] { Fill(1); });
  ListenWhileOpen(ReportState::_onUpdateReportState, &ReportInboxPage::OnReportUpdate);
  ListenWhileOpen(GameServer4X::_onToastLogResult, &ReportInboxPage::OnActivityLog);
  ListenWhileOpen(BaseReportTiles::_onTilesUpdated, &ReportInboxPage::OnTilesChanged);
  ListenWhileOpen(MapData::onTilesChanged, &ReportInboxPage::OnTilesChanged);
  ListenWhileOpen(SessionEvents::_onApplicationResume, &ReportInboxPage::ReopenBattle);
  // The events above tell only of changes, so the values for the first tab are worked out here.
  ShowFilters();
}

void ReportInboxPage::OnShow(const GuiPageParameters& parameters) {
  const auto* wanted = parameters.As<ReportInboxPageParameters>();
  // Without parameters the page asks again for the same tab, page and filters as before; with them
  // it starts on page 1 of the battles.
  wanted ? FilterFor(*wanted) : Ask();
}

// Tabs

ReportInboxPage::Tabs ReportInboxPage::Tab() const { return Tabs(*tabs->Current); }

// Both battle tabs have the type BattleLog. RequestReports tells them apart by the context type.
ReportTypes ReportInboxPage::CurrentType() const {
  switch (Tab()) {
    case Tabs::Bases:
      return ReportTypes::BaseSpawned;
    case Tabs::Activity:
      return ReportTypes::ActivityLog;
    default:
      return ReportTypes::BattleLog;
  }
}

void ReportInboxPage::OpenTab() {
  // Must come before Fill, which chooses the list to scroll and the request to send by
  // ShowsActivity.
  ShowFilters();
  Fill(1);
}

// Filters

/// The battles of one place, or against one player.
void ReportInboxPage::FilterFor(const ReportInboxPageParameters& wanted) {
  const std::optional<IntVector2>& place = wanted.FilterLocation;
  BattleReportTypeSelection = BattleReportTypes::All;
  playerNameInput->text = wanted.FilterName;
  xInput->text = place ? ToText(place->x) : "";
  yInput->text = place ? ToText(place->y) : "";
  // Set before the tab is shown, because the change of tab leads through OpenTab to Fill, and the
  // request is built from filter_.
  filter_ = wanted;
  if (Tab() == Tabs::Battles) {
    Fill(1);
  } else {
    tabs->Show(Tabs::Battles);
  }
  filterToggle->on = true;
}

void ReportInboxPage::OnFilterSwitched(bool on) {
  ShowFilters();
  // Switching off drops the battle filters and asks anew. Switching on asks only for the activity
  // log, whose chosen kinds count at once; battle filters wait until they are applied.
  if (!on) ResetBattleFilters();
  if (!on || ShowsActivity) Fill(1);
}

void ReportInboxPage::ShowFilters() {
  const bool showsBattles = CurrentType() == ReportTypes::BattleLog;
  ShowsActivity = CurrentType() == ReportTypes::ActivityLog;
  CanFilter = showsBattles || ShowsActivity;
  FiltersBattles = showsBattles && filterToggle->on;
  FiltersActivity = ShowsActivity && filterToggle->on;
  // The bases have no filters, so there the hint is the plain one even while the toggle is on.
  const bool leavesOut = FiltersBattles || FiltersActivity;
  NothingHint = StringTable::GetString(leavesOut ? Strings::REPORTS_NONE_FILTERED
                                                 : Strings::REPORTS_NONE_INFO);
}

void ReportInboxPage::ResetBattleFilters() {
  BattleReportTypeSelection = BattleReportTypes::All;
  for (const auto& field : {playerNameInput, xInput, yInput}) field->text = "";
  filter_ = {};
}

void ReportInboxPage::OnBattleReportTypePressed() {
  const auto choose = [this](std::optional<int> type) {
    // Closing the dialog without a choice, or choosing the same type again, asks nothing of the
    // server.
    if (!type || BattleReportTypes(*type) == BattleReportTypeSelection) return;
    BattleReportTypeSelection = BattleReportTypes(*type);
    // Applies the text fields too, so a name that was typed but not yet applied counts from here
    // on.
    OnFilterButtonPressed();
  };
  SortFilterDialog::Ask<BattleReportTypeListView>(Strings::REPORT_REPORT_TYPE, Strings::NONE,
                                                  battleTypePrefab, {this, choose});
}

void ReportInboxPage::OnFilterButtonPressed() {
  // A place needs both numbers: with "12" for x and nothing for y, the battles are not filtered by
  // place at all.
  const std::optional<int> x = Parse<int>(*xInput->text), y = Parse<int>(*yInput->text);
  filter_.FilterName = Trim(*playerNameInput->text);
  filter_.FilterLocation = x && y ? std::optional(IntVector2{*x, *y}) : std::nullopt;
  Fill(1);
}

// Pages

/// What stood there before would come back where the answer is told after its acknowledgement.
void ReportInboxPage::Fill(int page) {
  CurrentPage = page;
  page_.clear();
  ShowReports();
  activity->SetItems({});
  // Only the list of the current tab goes back to its top.
  const SceneObject& list = ShowsActivity ? activity->Object() : reports->Object();
  list.Get<ScrollView>()->ResetScroll();
  Ask();
}

void ReportInboxPage::Ask() { content->Ask({this, &ReportInboxPage::Send}); }

void ReportInboxPage::Send(const AckHandler& answered) {
  ShowsActivity ? RequestActivityLog(answered) : RequestReports(answered);
}

void ReportInboxPage::RequestReports(const AckHandler& answered) {
  // Pages count from 1 and places from 0: with 10 reports a page, page 3 starts at 20.
  Server::RequestPlayerReports request{.start = reportsPerPage * (CurrentPage - 1),
                                       .count = reportsPerPage,
                                       .reportType = CurrentType()};
  if (request.reportType == ReportTypes::BattleLog) {
    request.battleReportType = BattleReportTypeSelection;
    request.battleReportContextType = Tab() == Tabs::Battles ? BattleReportContextTypes::Player
                                                             : BattleReportContextTypes::Alliance;
    request.battleReportPlayerName = filter_.FilterName;
    if (const auto& place = filter_.FilterLocation) {
      request.battleReportLocation = Server::Coord{place->x, place->y};
    }
  }
  ReportState::Instance->RequestReports(request, answered);
}

void ReportInboxPage::OnReportUpdate(ReportTypes type, bool requested, int total) {
  const bool isLast = ReportState::Instance->IsUpToDate();  // else the player has gone on
  // An update for another type, or one that a later request has overtaken, must not fill the page
  // that the player is on now.
  if (type != CurrentType() || !isLast) return;
  // An update that nobody asked for brings no page with it, so the current one is asked for again.
  if (!requested) return RefreshPage();
  reports->firstPlace = reportsPerPage * (CurrentPage - 1);
  reports->totalCount = total;
  page_.clear();
  for (int i = 0; i < reportsPerPage; ++i) {
    const Ref<Report> report = ReportState::Instance->Reports[type][reports->firstPlace + i];
    // Places without a report are skipped, so the last page may be shorter than the others.
    if (report) page_.push_back(report);
  }
  ShowReports();
  ShowPosition(total);
  if (type == ReportTypes::BattleLog) ReportState::Instance->MarkAsSeen();
}

/// There is something new. What the player reads stays until the answer comes.
void ReportInboxPage::RefreshPage() {
  if (content->CurrentState == ServerContent::State::Answered) {
    // Goes to Send directly and not through Fill, which would empty the list and scroll it to the
    // top.
    Send(IfCutOff({this, &ReportInboxPage::RefreshPage}));
  }
}

void ReportInboxPage::OnTilesChanged() {
  if (Tab() == Tabs::Bases) ShowReports();
}

void ReportInboxPage::ShowReports() {
  // Filters a copy: page_ keeps the reports of missing bases, so that each change of the tiles can
  // judge them afresh.
  std::vector<Ref<Report>> shown = page_;
  std::erase_if(shown, &IsGone);
  reports->SetItems(shown);
  content->Empty = shown.empty();
}

void ReportInboxPage::RequestActivityLog(const AckHandler& answered) {
  const ReportState& state = *ReportState::Instance;
  constexpr ReportTypes kType = ReportTypes::ActivityLog;
  Server::ToastLogRequestFiltered request{
      .start = reportsPerPage * (CurrentPage - 1),
      .count = state.HasReportCount(kType)
                   ? std::min(reportRequestLimit, state.TotalReportCount[kType])
                   : reportsPerPage,
      .filterCategory =
          filterToggle->on ? activityFilters->Chosen() : ActivityLogFilterListView::All()};
  if (!request.filterCategory.empty()) return GameServer4X::Send(request, answered);
  // With no kind chosen nothing is sent. An empty result is shown at once, and answered is called
  // here because no request will carry it.
  OnActivityLog({});
  answered(0, 0);
}

void ReportInboxPage::OnActivityLog(const Server::ToastLogResult& result) {
  // Who has turned off all kinds may still get the answer to what he wanted before.
  const bool wantsNone = filterToggle->on && activityFilters->Chosen().empty();
  // The empty result that RequestActivityLog passes in gets through, while late records are
  // dropped.
  if (!ShowsActivity || (wantsNone && !result.records.empty())) return;
  std::vector<Ref<ActivityLogEntry>> entries;
  for (const Server::ToastRecord& record : result.records) {
    if (std::ssize(entries) < reportsPerPage) entries.push_back(ActivityLogEntry::Of(record));
  }
  activity->SetItems(entries);
  content->Empty = entries.empty();
  ShowPosition(result.totalRecords);
}

void ReportInboxPage::ShowPosition(int total) {
  // Rounds up: 41 reports at 10 a page give (41 + 9) / 10 = 5 pages. An empty list still counts as
  // one page.
  PageCount = std::max((total + reportsPerPage - 1) / reportsPerPage, 1);
  HasPages = PageCount > 1;
  Position = Format("{0} / {1}", *CurrentPage, *PageCount);
  // If the player is on page 5 and only 38 reports are left, PageCount is 4 and page 4 is asked
  // for.
  if (CurrentPage > PageCount) Fill(PageCount);  // there are fewer by now
}

// After a long absence the game begins anew on this page, without its dialogs.

void ReportInboxPage::OnPause(bool paused) {
  if (!paused) return;
  constexpr auto kBattle = GuiPageIdentifier::s_dialog_battle_report;
  const bool isReading = ParentPage().IsOpen() && DialogSystem::CurrentlyOpenPage() == kBattle;
  // Taken at each pause, so that a battle noted at an earlier one is forgotten if none is open
  // now.
  reading_ = isReading ? DialogSystem::GetAllPageDatas().back() : GuiPageData();
}

void ReportInboxPage::ReopenBattle() {
  // Emptied as it is read, so that a second resume does not open the same battle again.
  const GuiPageData battle = std::exchange(reading_, {});
  if (battle != GuiPageData()) DialogSystem::ShowPage(battle);
}
