/*
 * Keeps the place in a tutorial as a type and a phase, and looks up the list of phases in the
 * definitions for each question. FTUEManager moves the place with Begin or UpdateCurrentPhase, and
 * GetNextPhase answers from there.
 */
#include "tutorial/FTUEFlow.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "enums/FTUEPhaseTypes.h"

namespace {

std::vector<FTUEPhaseTypes> PhasesOf(FTUETypes type) {
  const Ref<FTUETutorialDefinition> tutorial = GameDefinitions::FTUETutorialDefinitions[type];
  return tutorial ? tutorial->Phases : std::vector<FTUEPhaseTypes>();
}

}  // namespace

FTUEPhaseTypes FTUEFlow::Begin(FTUETypes type) {
  const std::vector<FTUEPhaseTypes> phases = PhasesOf(type);
  if (phases.empty()) return FTUEPhaseTypes::None;
  Type = type;
  return phase_ = phases.front();
}

void FTUEFlow::UpdateCurrentPhase(FTUEPhaseTypes phase) {
  phase_ = phase;
  // A phase that the present tutorial lists keeps Type, even where another tutorial lists it too.
  if (std::ranges::count(PhasesOf(Type), phase)) return;
  const Ref<FTUETutorialDefinition> tutorial = FTUETutorialDefinition::GetTutorial(phase);
  Type = tutorial ? tutorial->type : FTUETypes();
}

FTUEPhaseTypes FTUEFlow::GetNextPhase() const {
  const std::vector<FTUEPhaseTypes> phases = PhasesOf(Type);
  const auto current = std::ranges::find(phases, phase_);
  // With phases A, B, C: at B the answer is C; at C, or at a phase outside the list, it is None.
  const bool isLast = current == phases.end() || current + 1 == phases.end();
  return isLast ? FTUEPhaseTypes::None : current[1];
}
