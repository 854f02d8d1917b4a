// What the tutorial waits for, besides the player.
#include "assets/BundleDownload.h"
#include "enums/Entities.h"
#include "enums/FTUECommandTypes.h"
#include "enums/ReportTypes.h"
#include "model/battles/BattleLogReport.h"
#include "net/GameServer4X.h"
#include "protocol/Reports.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "ui/pages/TutorialFacts.h"
#include "views/interstitials/InterstitialManager.h"

namespace {

/// The command's time; without one the usual, and a negative one lasts for ever, unless it may be
/// the missing page that would end it.
float LongestWait(const GuidedProcess& step) {
  const float seconds = step.instruction.durationSeconds;
  if (seconds < 0 && FTUEManager::LacksPage) return GuidedProcess::kLongPause;
  return seconds == 0 ? GuidedProcess::kTimeoutDelay : seconds;
}

Task WaitForUIElement(GuidedProcess& step) {
  step.ReportElement();
  return step.WaitForSceneElement(step.instruction.sceneElementName, LongestWait(step));
}

/// For something of that name that a scene or another room tells of; without one, for anything.
/// What the command before has brought about counts, too: a page tells while it opens.
Task WaitForFTUEAction(GuidedProcess& step) {
  step.ReportElement();
  const std::string& awaited = step.instruction.sceneElementName;
  const auto isOver = step.processor.Timer(LongestWait(step));
  bool hasHappened = step.processor.HasJustHappened(awaited);
  TutorialFacts::Happened +=
      {&step, [&](const std::string& what) { hasHappened |= awaited.empty() || what == awaited; }};
  co_await Until([&] { return hasHappened || isOver(); });
}

Task WaitForNoImportantInterstitials(GuidedProcess& step) {
  step.processor.AddStepContent("WaitingForNoImportantInterstitials");
  co_await InterstitialManager::WaitOnInstance();
  co_await Until([] { return !InterstitialManager::Instance->ImportantInterstitialsInQueue(); });
}

/// Of a battle for the command's entity at its level; without one, for land where none stood.
bool IsAwaited(const Server::Report& record, const FTUECommandDefinition& command) {
  if (record.type != ReportTypes::BattleLog) return false;
  const BattleLogReport report(record);
  return report.mapLocationEntityType == command.entityType &&
         (command.entityType == Entities::None ||
          report.mapLocationEntityLevel == command.mapTargetIndex);
}

/// None comes where the march was refused.
Task WaitForReport(GuidedProcess& step) {
  bool hasCome = false;
  const auto look = [&](const Server::UpdatePlayerReports& update) {
    for (const Server::Report& report : update.reports) {
      hasCome |= IsAwaited(report, step.instruction);
    }
    // News without the reports themselves. An answer without any is no reason to ask again.
    if (hasCome || !update.reports.empty() || update.requested || update.newCount <= 0) return;
    GameServer4X::Send(Server::RequestPlayerReports{
        .start = 0, .count = update.newCount, .reportType = ReportTypes::BattleLog});
  };
  GameServer4X::_onUpdatePlayerReports += {&step, look};
  co_await step.WaitForOutcome([&] { return hasCome; });
  co_await step.Pause();
}

/// Those of the tier that the command names.
Task DownloadRemainingBundles(GuidedProcess& step) {
  step.ReportElement();
  co_await BundleDownload::WaitOnInstance();
  BundleDownload& download = *BundleDownload::Instance;
  download.SetTargetBundleTier(step.instruction.positionIndex);
  const bool isLoading =
      BundleDownload::downloadState == BundleDownload::DownloadStates::DownloadingBundles;
  if (!download.HasDownloadedPriorityBundles() && !isLoading) download.StartAssetBundleDownload();
  co_await Until([&] { return download.HasDownloadedPriorityBundles(); });
  co_await step.Pause();
}

const GuidedSteps kSteps{
    {FTUECommandTypes::WaitForUIElement, WaitForUIElement},
    {FTUECommandTypes::WaitForFTUEAction, WaitForFTUEAction},
    {FTUECommandTypes::WaitForNoImportantInterstitials, WaitForNoImportantInterstitials},
    {FTUECommandTypes::WaitForReport, WaitForReport},
    {FTUECommandTypes::DownloadRemainingBundles, DownloadRemainingBundles}};

}  // namespace
