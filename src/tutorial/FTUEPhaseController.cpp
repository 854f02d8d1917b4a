/*
 * Follows the tutorial's phase and step and copies them into bindables while the phase is one of
 * those listed, waking its object when such a phase begins. A step of -1 marks the time outside,
 * which lets Deactivate announce each ending once.
 */
#include "tutorial/FTUEPhaseController.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/FTUEPhaseTypes.h"
#include "tutorial/FTUEManager.h"

MEMBERS(FTUEPhaseController, phases, resetPhaseStep, CurrentPhase, CurrentStep, onEnded)

// It hears of phases while it is inactive, too.
void FTUEPhaseController::OnCreate() {
  FTUEManager::Phase.Changed += {this, &FTUEPhaseController::OnPhaseChanged};
  FTUEManager::ActivePhaseStep.Changed += {this, &FTUEPhaseController::ShowStep};
}

void FTUEPhaseController::OnEnable() { OnPhaseChanged(); }

void FTUEPhaseController::OnPhaseChanged() {
  if (!std::ranges::count(phases, *FTUEManager::Phase)) return Deactivate();
  if (!Object().ActiveSelf()) return Object().SetActive(true);  // which leads here again
  if (resetPhaseStep) FTUEManager::Instance->ResetCurrentPhaseStep();
  CurrentPhase = FTUEManager::Phase;
  CurrentStep = FTUEManager::ActivePhaseStep;
}

void FTUEPhaseController::ShowStep() {
  const bool takesPart = std::ranges::count(phases, *FTUEManager::Phase) > 0;
  if (takesPart) CurrentStep = ActiveAndEnabled() ? *FTUEManager::ActivePhaseStep : -1;
}

void FTUEPhaseController::Deactivate() {
  if (CurrentStep < 0) return;
  // Set before the call: a listener that switches the object off comes back here through OnDisable
  // and must find -1.
  CurrentStep = -1;
  onEnded();
}
