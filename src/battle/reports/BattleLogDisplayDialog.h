#pragma once

#include "battle/reports/BattleLogView.h"
#include "engine/objects/SceneEvent.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "ui/pages/GuiPageContent.h"
#include "views/ReportView.h"

namespace Server {
struct SnapshotBattleLogResult;
}

/// s_dialog_battle_report: one battle after the other, out of a list of whoever opened it. At an
/// end of that list it has him turn his page, and goes on when the next one is there.
class BattleLogDisplayDialog : public GuiPageContent {
 public:
  Handle<BattleLogView> logView;
  Handle<ReportView> reportView;
  SceneEvent<> onOtherBattle;  // from now on one is shown that was not before

  Bindable<Ref<BattleLog>> battleLog;
  Bindable<std::string> Title;
  Bindable<std::string> AttackerName, DefenderName;  ///< with their alliances below
  Bindable<std::string> Position;                    ///< "3 / 12", empty for a single one
  Bindable<bool> CanPage, BookmarkEnabled;
  Bindable<bool> CanWatch;  ///< the battle is there, and whoever asks has seen it
  Bindable<bool> HasPage;   ///< all about it, on a page that the device can show
  // What the dialog shows: one of them.
  Bindable<bool> IsLoading, HasLog;
  Bindable<bool> IsMissing;  ///< the server keeps battles for a while only

  void NextPage() { Step(1); }
  void PrevPage() { Step(-1); }
  void BookmarkBattleLog();
  void RequestViewAnimation();
  void OpenPage();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  int Count() const { return int(opened_.logData->logIds.size()); }
  bool HasMore() const;
  bool IsWhole() const;
  void KeepInRange();
  /// Whether the battle that is shown stands in the list. Then it is the present one.
  bool FindWanted();
  void Step(int way);
  /// Shows the battle at the present index.
  void ShowLog();
  void ShowPosition();
  void OnBattleLog(const std::string& id, const Ref<BattleLog>& log);
  void OnReportUpdate(ReportTypes type, bool requested, int total);
  void OnHistoryPage() { StartTask(Follow(opened_.totalLogCount)); }
  Task Follow(int total);
  void AllowBookmark();
  void OnSnapshot(const Server::SnapshotBattleLogResult& result);

  BattleLogDisplayDialogParameters opened_;
  std::string wanted_;         // the id of the battle to show
  int turned_ = 0;             // the page behind (1) or before (-1) this one was asked for
  Ref<BattleLog> bookmarked_;  // the one of which the server makes a snapshot
};
