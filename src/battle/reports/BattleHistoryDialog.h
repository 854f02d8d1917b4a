#pragma once

#include "net/AckHandler.h"
#include "ui/pages/GuiPageContent.h"
#include "views/reports/ReportListView.h"

class ServerContent;
class Tile;
namespace Server {
struct ArenaContestReports;
struct MapTileReports;
}  // namespace Server

/// s_dialog_battle_history: the battles that were fought on a tile, or in a contest of the arena,
/// page by page. From the report of one the player steps to the others, also across pages.
class BattleHistoryDialog : public GuiPageContent {
 public:
  /// A page has come, also while a report lies over the dialog.
  static Global<Event<>> _onPageLoaded;

  Handle<ServerContent> content;
  Handle<ReportListView> reportListView;

  Bindable<Ref<Tile>> TargetTile;   // one of them
  Bindable<std::string> ContestId;  // is set
  Bindable<std::string> Title;
  Bindable<std::string> Position;  ///< "2 / 5", empty for a single page
  Bindable<int> Page;              ///< from 1; 0 before the first was shown
  Bindable<int> PageTotal;
  Bindable<bool> HasPages;  ///< more than one
  Bindable<bool> CanMoveNext, CanMovePrevious;

  void OnNextPageButtonPressed() { Turn(Page + 1); }
  void OnPreviousPageButtonPressed() { Turn(Page - 1); }

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  /// Nothing while another page is on its way.
  void Turn(int page);
  void RequestPage(int page);
  void Send(const AckHandler& answered);
  void OnMapTileReports(const Server::MapTileReports& reply);
  void OnArenaContestReports(const Server::ArenaContestReports& reply);
  void LoadReports(const std::vector<Server::Report>& records, int pageTotal);
  void OnAnswered();
  void ShowPosition();

  int requested_ = 0;  // the page that was asked for last
};
