/*
 * Shows one battle out of a list of ids that comes from whoever opened the dialog, and leads
 * through that list. ShowLog keeps the id at the present index in wanted_ and asks for the battle,
 * and OnBattleLog fills the views when it comes. Step moves within the list or has the opener turn
 * its page; an event then starts Follow, which reads the ids afresh and decides what to show. By
 * wanted_ the battle is found again in a changed list, and answers for one already left are
 * rejected. The direction of a page turn under way is kept in turned_.
 */
#include "battle/reports/BattleLogDisplayDialog.h"

#include "battle/reports/BattleHistoryDialog.h"
#include "diagnostics/native/WebView.h"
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
#include "views/reports/BattleLogReportView.h"

MEMBERS(BattleLogDisplayDialog, logView, reportView, onOtherBattle, battleLog, Title, AttackerName,
        DefenderName, Position, CanPage, BookmarkEnabled, CanWatch, HasPage, IsLoading, HasLog,
        IsMissing, NextPage, PrevPage, BookmarkBattleLog, RequestViewAnimation, OpenPage)

static std::string WithAlliance(const std::string& name, const std::string& alliance) {
  // The alliance goes on a line of its own, which is dropped when there is none.
  return alliance.empty() ? name : name + "\n" + alliance;
}

void BattleLogDisplayDialog::OnEnable() {
  ListenWhileOpen(ReportState::_onUpdateReportState, &BattleLogDisplayDialog::OnReportUpdate);
  ListenWhileOpen(BattleHistoryDialog::_onPageLoaded, &BattleLogDisplayDialog::OnHistoryPage);
  ListenWhileOpen(BookmarkState::BookmarksUpdated, &BattleLogDisplayDialog::AllowBookmark);
  Listen(GameServer4X::_onSnapshotBattleLogResult, &BattleLogDisplayDialog::OnSnapshot);
}

void BattleLogDisplayDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<BattleLogDisplayDialogParameters>();
  // From the replay, too, the player comes back to the battle that he saw.
  if (opened && opened->logData != opened_.logData) opened_ = *opened;
  bookmarked_ = nullptr;
  turned_ = 0;
  // The index has to be valid before an id is read with it. It is checked again after the ids are
  // reloaded, because FindWanted leaves it alone when the battle is gone.
  KeepInRange();
  wanted_ = Count() > 0 ? opened_.logData->logIds[std::size_t(opened_.logIndex)] : "";
  opened_.getBattleLogIds(*opened_.logData);
  FindWanted();  // its place may have changed since it was listed
  KeepInRange();
  HasLog = false;
  IsLoading = Count() > 0;
  IsMissing = !IsLoading;
  ShowLog();
}

/// The player goes on reading where he was. The list may have changed meanwhile.
void BattleLogDisplayDialog::OnReturn(const GuiPageParameters&) {
  opened_.getBattleLogIds(*opened_.logData);
  FindWanted();
  KeepInRange();
  ShowPosition();
  AllowBookmark();
}

bool BattleLogDisplayDialog::HasMore() const {
  // A total of 0 means that it isn't known. Then even a list with a single battle may have others
  // before or behind it, and paging stays possible.
  const bool isTotalKnown = opened_.totalLogCount > 0;
  return Count() > 1 || opened_.logData->logBaseIndex > 0 || !isTotalKnown ||
         opened_.totalLogCount > Count();
}

/// The list has all battles that there are.
bool BattleLogDisplayDialog::IsWhole() const {
  return opened_.totalLogCount > 0 && opened_.totalLogCount <= Count();
}

// An empty list gives 0 as well, so Count() has to be checked before the index is used.
void BattleLogDisplayDialog::KeepInRange() {
  if (opened_.logIndex < 0 || opened_.logIndex >= Count()) opened_.logIndex = 0;
}

bool BattleLogDisplayDialog::FindWanted() {
  const auto& ids = opened_.logData->logIds;
  const auto place = std::ranges::find(ids, wanted_);
  if (place == ids.end()) return false;
  opened_.logIndex = int(place - ids.begin());
  return true;
}

/// Until it is there, the former one can still be read.
void BattleLogDisplayDialog::ShowLog() {
  onOtherBattle();
  ShowPosition();
  battleLog = nullptr;
  BookmarkEnabled = CanWatch = HasPage = false;
  if (Count() == 0) return;
  // The callback gets its own copy of the id, since wanted_ may have moved on by the time the
  // battle arrives.
  const std::string id = wanted_ = opened_.logData->logIds[std::size_t(opened_.logIndex)];
  ReportState::Instance->MarkAsOpened(id);
  BattleLogState::Instance->RequestBattleLog(
      id, true, {this, [this, id](const Ref<BattleLog>& log) { OnBattleLog(id, log); }});
}

void BattleLogDisplayDialog::ShowPosition() {
  const int place = opened_.logData->logBaseIndex + opened_.logIndex + 1;
  // With a base of 20 and 10 ids, index 2 is place 23. If the total is unknown, what is loaded
  // counts instead, and the position reads 23 / 30.
  const int total = std::max(opened_.totalLogCount, opened_.logData->logBaseIndex + Count());
  CanPage = HasMore();
  Position = CanPage ? Format("{0} / {1}", place, total) : "";
}

void BattleLogDisplayDialog::OnBattleLog(const std::string& id, const Ref<BattleLog>& log) {
  if (id != wanted_) return;  // the player has gone on
  battleLog = log;
  IsLoading = false;
  HasLog = bool(log);
  IsMissing = !log;
  AllowBookmark();
  // A log without any entries below its root has nothing to replay.
  const bool wasFought = log && log->Log && !log->Log->children.empty();
  CanWatch = wasFought && log->Report->CanViewBattle();
  HasPage = log && !log->HTML.empty() && VNPlugin::WebView::isThere;
  Title = log ? BattleLogReportView::TitleOf(*log->Report) : "";
  if (log) {
    const BattleLogReport& battle = *log->Report;
    AttackerName = WithAlliance(battle.attackerName, battle.attackerAllianceName);
    DefenderName = WithAlliance(battle.GetDefenderName(), battle.defenderAllianceName);
  }
  if (logView) logView->SetItem(log);
  if (reportView) reportView->SetItem(log ? Ref<Report>(log->Report) : nullptr);
}

/// Beyond the end of the list lies the next page of whoever has opened the dialog. Where none has
/// come, another step leads to the other end.
void BattleLogDisplayDialog::Step(int way) {
  if (!HasMore()) return;
  const int index = opened_.logIndex + way;
  const bool isInList = index >= 0 && index < Count();
  // Take 10 ids with the last one shown: a step forward gives index 10. A whole list goes round to
  // 0 at once. Otherwise turned_ becomes 1 and the next page is asked for; if none has come by the
  // next step forward, turned_ equals way and it goes round after all.
  if (isInList || IsWhole() || turned_ == way) {
    turned_ = 0;
    opened_.logIndex = isInList ? index : way > 0 ? 0 : std::max(0, Count() - 1);
    return ShowLog();
  }
  turned_ = way;
  way > 0 ? opened_.onNextPage() : opened_.onPreviousPage();
}

void BattleLogDisplayDialog::OnReportUpdate(ReportTypes, bool requested, int total) {
  const bool isFromInbox = opened_.getBattleLogIds && opened_.totalLogCount > 0;
  if (requested && isFromInbox) StartTask(Follow(total));
}

/// Once whoever opened it has his new page.
Task BattleLogDisplayDialog::Follow(int total) {
  co_await EndOfFrame();
  const int added = total - opened_.totalLogCount;
  // Taken out here so that one page turn is used up by one new page. It is put back below if the
  // battle shown still stands in the list.
  const int turned = std::exchange(turned_, 0);
  opened_.totalLogCount = total;
  opened_.getBattleLogIds(*opened_.logData);
  if (FindWanted()) {
    turned_ = turned;  // the other page is still on its way, or there is none
    co_return ShowPosition();
  }
  // Take a base of 0, index 8 of 10 ids, and a total that grows from 40 to 42: the battle has
  // slipped to index 10, beyond the loaded ids, and reads 11 / 42. A step back then leads to 9,
  // the last one loaded. OnHistoryPage passes the total unchanged, so it doesn't get here.
  if (added > 0 && turned == 0) {  // new ones stand before it: it stays
    opened_.logIndex += added;
    co_return ShowPosition();
  }
  // After a turn backwards the player enters the page at its last battle, otherwise at its first.
  opened_.logIndex = turned < 0 ? std::max(0, Count() - 1) : 0;
  ShowLog();
}

void BattleLogDisplayDialog::AllowBookmark() {
  const Ref<BattleLog>& log = *battleLog;
  BookmarkEnabled = log && !log->LogHash.empty();
}

void BattleLogDisplayDialog::BookmarkBattleLog() {
  if (!BookmarkEnabled) return;
  // Off during the request, so that a second press does nothing. A status that isn't handled
  // allows it again; otherwise it stays off until AllowBookmark runs for another reason.
  BookmarkEnabled = false;
  // Kept apart from battleLog, because the player may page on before the snapshot is there.
  bookmarked_ = battleLog;
  BookmarkState::Instance->SnapshotBattleLog(bookmarked_->Report->ID, bookmarked_->LogHash,
                                             {this, [this](int, int status) {
                                                if (!IsHandled(status)) AllowBookmark();
                                              }});
}

void BattleLogDisplayDialog::OnSnapshot(const Server::SnapshotBattleLogResult&) {
  // Emptied at once, so that one request leads to one prompt. A result that comes without a
  // request finds nothing here and is ignored.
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
  // Has to be collected before CloseAllPages, so that the replay still knows what lay behind it.
  replay.dialogsBehind = DialogSystem::GetAllPageDatas();
  replay.dialogsBehind.pop_back();  // this one
  DialogSystem::CloseAllPages();
  constexpr auto kReplay = GuiPageIdentifier::s_menu_battle_anamatic;
  // A replay that is started over the replay page takes its place instead of being put on top of
  // it.
  const bool isWatchedAgain = MenuSystem::CurrentlyOpenPage() == kReplay;
  MenuSystem::MoveToPage({kReplay, std::move(replay)}, {.replaceCurrent = isWatchedAgain});
}

void BattleLogDisplayDialog::OpenPage() {
  const Ref<BattleLog>& log = *battleLog;
  if (log) VNPlugin::WebView::OpenWebViewWithHTML(log->HTML, log->HTMLHost, "veshmoor://exit");
}
