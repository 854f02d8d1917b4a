/*
 * Finds the battle to replay in the player's reports, asks for its full log and opens the battle
 * page. The steps are chained by callbacks: OnEnable requests the reports, OnPlayerReports picks
 * one and requests its log, and the answer leads to Show or straight to GoOn.
 */
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ReportTypes.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/battles/BattleLogReport.h"
#include "model/battles/BattleLogState.h"
#include "model/reports/ReportState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Reports.h"
#include "tutorial/FTUEManager.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TutorialFacts.h"

namespace {

/// Shows the player the replay of the last battle that he began, even if somebody has attacked him
/// since, and tells "BattlePageLoaded" then. Where the server keeps it no more, the tutorial goes
/// on without it.
class FTUERequestViewBattle : public Component {
 protected:
  void OnEnable() override {
    // Subscribed before the request is sent, so that the answer can't be missed.
    Listen(ReportState::_onUpdateReportState, &FTUERequestViewBattle::OnPlayerReports);
    RequestReports();
  }

 private:
  void RequestReports() {
    GameServer4X::Send(
        Server::RequestPlayerReports{.start = 0, .count = 10, .reportType = ReportTypes::BattleLog},
        IfCutOff({this, &FTUERequestViewBattle::RequestReports}));
  }

  void OnPlayerReports(ReportTypes type, bool, int) {
    if (type != ReportTypes::BattleLog) return;
    // One list of battle logs is enough; later updates would otherwise request and open a replay
    // again.
    ReportState::_onUpdateReportState -= {this, &FTUERequestViewBattle::OnPlayerReports};
    const auto rank = [](const BattleLogReport& battle) {
      // Pairs compare their first part first, so a battle from the attacker's side at time 100
      // outranks a defence at time 200. Time decides only between equals.
      return std::pair(battle.attackersPerspective, battle.TimeStamp);
    };
    Ref<BattleLogReport> last;
    for (const auto& [place, report] : ReportState::Instance->Reports[type]) {
      const auto battle = RefCast<BattleLogReport>(report);
      if (battle && (!last || rank(*battle) > rank(*last))) last = battle;
    }
    if (!last) {
      return VNOutput::LogError("No battle reports in FTUE phase: " +
                                EnumName(*FTUEManager::Phase));
    }
    const std::string id = last->battleLogId.value_or("");
    // The callback shares ownership of the spinner, which therefore lives at least as long as the
    // callback does.
    const auto answered = [this, id, wait = std::make_shared<AnswerSpinner>()](const auto& log) {
      // If the component was disabled while waiting, the answer neither opens a page nor moves the
      // tutorial on.
      if (ActiveAndEnabled()) log && log->Log ? Show(id) : GoOn();
    };
    BattleLogState::Instance->RequestBattleLog(id, /*fullLog=*/true, {this, answered});
  }

  static void Show(const std::string& battle) {
    // GoOn waits for the page to be shown, so the fact isn't told while it is still opening.
    MenuSystem::MoveToPage(
        {GuiPageIdentifier::s_menu_battle_anamatic, BattleLogDisplayDialogParameters(battle)},
        {.whenShown = {kNoOwner, [](GuiPage&) { GoOn(); }}});
  }
  static void GoOn() { TutorialFacts::Happened("BattlePageLoaded"); }
};
MEMBERS(FTUERequestViewBattle)

}  // namespace
