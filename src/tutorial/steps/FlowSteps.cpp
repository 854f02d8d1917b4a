// Steps that decide what comes next.
#include "engine/platform/Clock.h"
#include "enums/FTUECommandTypes.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "ui/pages/UIElementRepository.h"

namespace {

Task SetCommandTag(GuidedProcess&) { co_await NextFrame(); }

Task GoToCommandTag(GuidedProcess& step) {
  step.processor.GoToCommandTag(step.instruction.sceneElementName);
  co_await NextFrame();
}

Task WaitForSeconds(GuidedProcess& step) { co_await step.Pause(); }

/// Only the server, or the scene, ends such a phase. A page that isn't there can't.
Task WaitForPhaseComplete(GuidedProcess& step) {
  if (FTUEManager::LacksPage) {
    co_await Seconds(GuidedProcess::kShortPause);
    step.processor.OnPhaseDone();
  }
  co_await Until([] { return false; });
}

Task CompleteFTUEPhase(GuidedProcess& step) {
  step.processor.OnPhaseDone();
  co_await Until([] { return false; });
}

/// Where the element is missing. It may come within the command's time.
Task SkipNextStepIfNotPresent(GuidedProcess& step) {
  step.ReportElement();
  const double end = Clock::Time() + step.instruction.durationSeconds;
  co_await Until([&] {
    step.element = UIElementRepository::GetNamedElement(step.instruction.sceneElementName);
    return step.element || Clock::Time() >= end;
  });
  if (!step.ElementIsActive()) step.processor.SkipNextStep();
}

/// Where the element is there. It may go within the command's time.
Task SkipNextStepIfPresent(GuidedProcess& step) {
  step.ReportElement();
  const double end = Clock::Time() + step.instruction.durationSeconds;
  co_await Until([&] {
    step.element = UIElementRepository::GetNamedElement(step.instruction.sceneElementName);
    return !step.element || Clock::Time() >= end;
  });
  if (step.ElementIsActive()) step.processor.SkipNextStep();
}

const GuidedSteps kSteps{{FTUECommandTypes::SetCommandTag, SetCommandTag},
                         {FTUECommandTypes::GoToCommandTag, GoToCommandTag},
                         {FTUECommandTypes::WaitForSeconds, WaitForSeconds},
                         {FTUECommandTypes::WaitForPhaseComplete, WaitForPhaseComplete},
                         {FTUECommandTypes::CompleteFTUEPhase, CompleteFTUEPhase},
                         {FTUECommandTypes::SkipNextStepIfPresent, SkipNextStepIfPresent},
                         {FTUECommandTypes::SkipNextStepIfNotPresent, SkipNextStepIfNotPresent}};

}  // namespace
