// Steps that decide what comes next.
#include "enums/FTUECommandTypes.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/GuidedProcess.h"

namespace {

Task SetCommandTag(GuidedProcess&) { co_await NextFrame(); }

Task GoToCommandTag(GuidedProcess& step) {
  step.processor.GoToCommandTag(step.instruction.sceneElementName);
  co_await NextFrame();
}

Task WaitForSeconds(GuidedProcess& step) { co_await Seconds(step.instruction.durationSeconds); }

/// Only the server, or the scene, ends such a phase.
Task WaitForPhaseComplete(GuidedProcess&) {
  co_await Until([] { return false; });
}

Task CompleteFTUEPhase(GuidedProcess& step) {
  step.processor.OnPhaseDone();
  co_await Until([] { return false; });
}

const GuidedSteps kSteps{{FTUECommandTypes::SetCommandTag, SetCommandTag},
                         {FTUECommandTypes::GoToCommandTag, GoToCommandTag},
                         {FTUECommandTypes::WaitForSeconds, WaitForSeconds},
                         {FTUECommandTypes::WaitForPhaseComplete, WaitForPhaseComplete},
                         {FTUECommandTypes::CompleteFTUEPhase, CompleteFTUEPhase}};

}  // namespace
