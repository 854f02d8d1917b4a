/*
 * Fills the history dialog page by page from the server. OnShow settles the tile or contest,
 * RequestPage the page number, and Send, handed to content, asks for it. Two things come back, and
 * either may be first: the acknowledgement, which changes the state of content, and the reports,
 * which LoadReports puts into the list. Both lead to OnAnswered, so that the page and the buttons
 * are right whichever comes last. Page is the one that was answered, requested_ the one asked for,
 * and they may differ while an answer is awaited.
 */
#include "battle/reports/BattleHistoryDialog.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "enums/LabelTypes.h"
#include "model/arena/ArenaState.h"
#include "model/battles/BattleHistoryDialogParameters.h"
#include "model/map/Tile.h"
#include "model/reports/ReportState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Reports.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(BattleHistoryDialog, content, reportListView, TargetTile, ContestId, Title, Position, Page,
        HasPages, CanMoveNext, CanMovePrevious, OnNextPageButtonPressed,
        OnPreviousPageButtonPressed)

Global<Event<>> BattleHistoryDialog::_onPageLoaded;

namespace {

// A building gives the place its name, otherwise the terrain does. With neither, only the location
// is left.
std::string NameOf(const Tile& tile) {
  const Ref<EntityDefinition> base = GameDefinitions::Entities[tile.BuildingType];
  const Ref<TerrainDefinition> land = GameDefinitions::Terrains[tile.Terrain];
  const std::string name = base   ? definitions::GetString(base->Labels, LabelTypes::Name)
                           : land ? definitions::GetString(land->Labels, LabelTypes::Name)
                                  : "";
  return name + " " + TextFormatting::FormatLocation(tile.Location);
}

std::string NameOf(const std::string& contestId) {
  const Ref<ArenaContest> contest = ArenaState::Instance->Contests[contestId];
  return contest ? definitions::GetString(contest->Labels, LabelTypes::Name) : "";
}

}  // namespace

// The dialog also turns its pages for the report that lies over it.
void BattleHistoryDialog::OnEnable() {
  Listen(GameServer4X::_onMapTileReports, &BattleHistoryDialog::OnMapTileReports);
  Listen(GameServer4X::_onArenaContestReports, &BattleHistoryDialog::OnArenaContestReports);
  Listen(content->CurrentState.Changed, &BattleHistoryDialog::OnAnswered);
  reportListView->previousPage = {this, &BattleHistoryDialog::OnPreviousPageButtonPressed};
  reportListView->nextPage = {this, &BattleHistoryDialog::OnNextPageButtonPressed};
}

/// On the page where the player was last, if it was about the same place.
void BattleHistoryDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* wanted = parameters.As<BattleHistoryDialogParameters>()) {
    // The same place keeps its page: whoever left on page 3 asks for page 3 again. This has to
    // come before the assignments below, after which nothing would differ any more.
    if (wanted->tileData != *TargetTile || wanted->contestId != *ContestId) Page = 1;
    TargetTile = wanted->tileData;
    ContestId = wanted->contestId;
    reportListView->SetItems({});
  }
  if (!*TargetTile && ContestId->empty()) {
    return VNOutput::LogError("The history of battles needs a tile or a contest.");
  }
  Title = *TargetTile ? NameOf(**TargetTile) : NameOf(*ContestId);
  RequestPage(Page);
}

// Pages

void BattleHistoryDialog::Turn(int page) {
  // Of 3 pages, neither 0 nor 4 can be asked for.
  if (content->CurrentState == ServerContent::State::Waiting || page < 1 || page > PageTotal) {
    return;
  }
  RequestPage(page);
}

void BattleHistoryDialog::RequestPage(int page) {
  // std::clamp needs an upper bound that is not below the lower one, so a total of 0 counts as 1.
  requested_ = std::clamp(page, 1, std::max(1, *PageTotal));
  // When the same page is asked for again, its reports stay in the list until the new ones replace
  // them.
  if (requested_ != Page) {
    reportListView->SetItems({});
    reportListView->Object().Get<ScrollView>()->ResetScroll();
  }
  content->Ask({this, &BattleHistoryDialog::Send});
}

void BattleHistoryDialog::Send(const AckHandler& answered) {
  // Target and page are read from the members when this runs, so a repeated request asks for what
  // is wanted by then.
  const AckHandler acknowledged = IfCutOff({&*content, [this] { content->AskAgain(); }}, answered);
  if (const Ref<Tile>& tile = *TargetTile) {
    // Pages are counted from 1 here but from 0 in the request: page 3 goes out as 2.
    GameServer4X::Send(Server::RequestMapTileReports{.location = Server::Coord{tile->X, tile->Y},
                                                     .page = requested_ - 1},
                       acknowledged);
  } else {
    GameServer4X::Send(
        Server::RequestArenaContestReports{.contestId = *ContestId, .page = requested_ - 1},
        acknowledged);
  }
}

void BattleHistoryDialog::OnMapTileReports(const Server::MapTileReports& reply) {
  const Ref<Tile>& tile = *TargetTile;
  // Reports about another tile, such as the one shown before, must not get into this list.
  if (!tile || !reply.location || reply.location->x != tile->X || reply.location->y != tile->Y) {
    return;
  }
  LoadReports(reply.reports, reply.pageTotal);
}

void BattleHistoryDialog::OnArenaContestReports(const Server::ArenaContestReports& reply) {
  if (*TargetTile || reply.contestId != *ContestId) return;
  LoadReports(reply.reports, reply.pageTotal);
}

void BattleHistoryDialog::LoadReports(const std::vector<Server::Report>& records, int pageTotal) {
  PageTotal = std::max(1, pageTotal);
  std::vector<Ref<Report>> reports;
  for (const Server::Report& record : records) {
    reports.push_back(ReportState::LoadReport(record, true));
  }
  // How many there are on other pages is not known.
  reportListView->totalCount = PageTotal > 1 ? 0 : int(reports.size());
  reportListView->SetItems(reports);
  // If the acknowledgement came first, OnAnswered has run with the old total, so it has to run
  // again with the new one.
  if (content->CurrentState == ServerContent::State::Answered) OnAnswered();
  _onPageLoaded();
}

/// Another place may have fewer pages than the one before.
void BattleHistoryDialog::OnAnswered() {
  if (content->CurrentState == ServerContent::State::Answered) {
    Page = requested_;
    // Say page 4 was kept, but there are only 2 now: page 2 is asked for, and the position waits
    // for that answer.
    if (Page > std::max(1, *PageTotal)) return RequestPage(PageTotal);  // not told yet
  }
  ShowPosition();
}

void BattleHistoryDialog::ShowPosition() {
  const bool isWaiting = content->CurrentState == ServerContent::State::Waiting;
  CanMovePrevious = !isWaiting && Page > 1;
  CanMoveNext = !isWaiting && Page < PageTotal;
  HasPages = PageTotal > 1;
  Position = HasPages ? Format("{0} / {1}", *Page, *PageTotal) : "";
}
