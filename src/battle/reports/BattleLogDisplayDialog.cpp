#include "battle/reports/BattleLogDisplayDialog.h"

#include "battle/reports/BattleHistoryDialog.h"
#include "enums/GuiPageIdentifier.h"
#include "model/battles/BattleLogState.h"
#include "model/map/BookmarkDataType.h"
#include "model/map/BookmarkState.h"
#include "model/reports/ReportState.h"
#include "net/GameServer4X.h"
#include "protocol/Snapshots.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(BattleLogDisplayDialog, logView, reportView, battleLog, Title, SubTitle, AttackerName,
        DefenderName, Position, CanPage, BookmarkEnabled, CanWatch, IsMissing, NextPage, PrevPage,
        BookmarkBattleLog, RequestViewAnimation)

void BattleLogDisplayDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<BattleLogDisplayDialogParameters>();
  opened_ = opened ? *opened : BattleLogDisplayDialogParameters();
  ReportState::_onUpdateReportState += {this, &BattleLogDisplayDialog::OnReportUpdate};
  BattleHistoryDialog::_onPageLoaded += {this, &BattleLogDisplayDialog::OnHistoryPage};
  GameServer4X::_onSnapshotBattleLogResult += {this, &BattleLogDisplayDialog::OnSnapshot};
  bookmarked_ = nullptr;
  opened_.getBattleLogIds(*opened_.logData);
  ShowLog();
}

void BattleLogDisplayDialog::OnHide(const GuiPageParameters&) {
  ReportState::_onUpdateReportState -= {this, &BattleLogDisplayDialog::OnReportUpdate};
  BattleHistoryDialog::_onPageLoaded -= {this, &BattleLogDisplayDialog::OnHistoryPage};
  GameServer4X::_onSnapshotBattleLogResult -= {this, &BattleLogDisplayDialog::OnSnapshot};
}

bool BattleLogDisplayDialog::HasMore() const {
  return Count() > 1 || opened_.logData->logBaseIndex > 0 || opened_.totalLogCount > Count();
}

void BattleLogDisplayDialog::ShowLog() {
  if (opened_.logIndex < 0 || opened_.logIndex >= Count()) opened_.logIndex = 0;
  ShowPosition();
  IsMissing = Count() == 0;
  battleLog = nullptr;
  BookmarkEnabled = CanWatch = false;
  if (Count() == 0) return;
  const std::string id = wanted_ = opened_.logData->logIds[std::size_t(opened_.logIndex)];
  BattleLogState::Instance->RequestBattleLog(
      id, true, {this, [this, id](const Ref<BattleLog>& log) { OnBattleLog(id, log); }});
}

void BattleLogDisplayDialog::ShowPosition() {
  const int place = opened_.logData->logBaseIndex + opened_.logIndex + 1;
  const int total = std::max(opened_.totalLogCount, opened_.logData->logBaseIndex + Count());
  CanPage = HasMore();
  Position = CanPage ? Format("{0} / {1}", place, total) : "";
}

void BattleLogDisplayDialog::OnBattleLog(const std::string& id, const Ref<BattleLog>& log) {
  if (id != wanted_) return;  // the player has gone on
  battleLog = log;
  IsMissing = !log;
  BookmarkEnabled = log && !log->LogHash.empty();
  CanWatch = log && log->Report->CanViewBattle();
  Title = log ? log->Report->Title : "";
  SubTitle = log ? log->Report->SubTitle : "";
  AttackerName = log ? log->Report->attackerName : "";
  DefenderName = log ? log->Report->GetDefenderName() : "";
  if (logView) logView->SetItem(log);
  if (reportView) reportView->SetItem(log ? Ref<Report>(log->Report) : nullptr);
}

void BattleLogDisplayDialog::Step(int index) {
  if (!HasMore()) return;
  if (index < 0) {
    opened_.logIndex = Count();  // the last one of the page that comes
    opened_.onPreviousPage();
  } else if (index >= Count()) {
    opened_.logIndex = -1;
    opened_.onNextPage();
  } else {
    opened_.logIndex = index;
    ShowLog();
  }
}

void BattleLogDisplayDialog::OnReportUpdate(ReportTypes, bool requested, int total) {
  if (requested) StartTask(Follow(total));
}

/// Once whoever opened it has his new page.
Task BattleLogDisplayDialog::Follow(int total) {
  co_await EndOfFrame();
  const int added = opened_.totalLogCount > 0 ? total - opened_.totalLogCount : 0;
  const bool awaitsNext = opened_.logIndex < 0, awaitsPrevious = opened_.logIndex >= Count();
  const Ref<BattleLog> shown = battleLog;
  opened_.getBattleLogIds(*opened_.logData);
  opened_.totalLogCount = total;
  const auto& ids = opened_.logData->logIds;
  const auto place = shown ? std::ranges::find(ids, shown->Id) : ids.end();
  if (place != ids.end()) {
    opened_.logIndex = int(place - ids.begin());
    co_return ShowPosition();
  }
  if (added > 0 && !awaitsNext && !awaitsPrevious) {  // new ones stand before it: it stays
    opened_.logIndex += added;
    co_return ShowPosition();
  }
  opened_.logIndex = awaitsNext ? 0 : std::max(0, Count() - 1);
  ShowLog();
}

void BattleLogDisplayDialog::BookmarkBattleLog() {
  if (!BookmarkEnabled) return;
  BookmarkEnabled = false;
  bookmarked_ = battleLog;
  BookmarkState::Instance->SnapshotBattleLog(bookmarked_->Id, bookmarked_->LogHash);
}

void BattleLogDisplayDialog::OnSnapshot(const Server::SnapshotBattleLogResult&) {
  const Ref<BattleLog> log = std::exchange(bookmarked_, nullptr);
  if (!log) return;
  BookmarkState::Instance->PromptAddBookmark(
      New<BookmarkDataTypeBattleLog>(log->LogHash),
      Format("{0} - {1:d}", StringTable::GetString(Strings::BOOKMARK_TYPE_BATTLELOG_SNAP),
             log->GetTimeStamp()));
}

void BattleLogDisplayDialog::RequestViewAnimation() {
  if (!CanWatch) return;
  BattleLogDisplayDialogParameters replay = opened_;
  replay.showDetailsDialogOnClose = true;
  replay.logData->logIds = {battleLog.Value()->Id};
  replay.dialogsBehind = DialogSystem::GetAllPageDatas();
  replay.dialogsBehind.pop_back();  // this one
  DialogSystem::CloseAllPages();
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_battle_anamatic, std::move(replay)});
}
