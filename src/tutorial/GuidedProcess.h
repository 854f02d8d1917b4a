#pragma once

#include <initializer_list>

#include "definitions/TutorialDefinitions.h"
#include "engine/values/Task.h"

class FTUEGuidedPhase;

/// One command of a tutorial's phase while it is being acted out, with what that takes.
///
///   Task DisableDialogSystem(GuidedProcess&) {
///     DialogSystem::SetReady(false);
///     co_await NextFrame();
///   }
///
///   static const GuidedSteps kSteps{{FTUECommandTypes::DisableDialogSystem, DisableDialogSystem}};
///
/// The command is done when its task ends. One that throws ends the tutorial, and the player reads
/// the error's text. What listens in the step's name stops with it; what shall stay until the end
/// of the phase goes by FTUEGuidedPhase::OnCleanUp.
class GuidedProcess : public Trackable {
 public:
  GuidedProcess(FTUEGuidedPhase& phase, const FTUECommandDefinition& command)
      : processor(phase), instruction(command) {}

  FTUEGuidedPhase& processor;
  const FTUECommandDefinition instruction;
};

/// What acts out each kind of command. A file of steps announces its own.
class GuidedSteps {
 public:
  using Step = Task (*)(GuidedProcess&);

  GuidedSteps(std::initializer_list<std::pair<FTUECommandTypes, Step>> steps);
  /// Null for a kind that only a newer server knows.
  static Step Find(FTUECommandTypes type);
};
