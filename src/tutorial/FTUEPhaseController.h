#pragma once

#include <vector>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

enum class FTUEPhaseTypes : std::int32_t;

/// Marks a part of a scene that takes part in phases of a tutorial: it becomes active with them,
/// and shows what belongs to the present step. Its object begins active; what the player sees hangs
/// below it.
class FTUEPhaseController : public Component {
 public:
  std::vector<FTUEPhaseTypes> phases;
  bool resetPhaseStep = false;  ///< the phase's commands begin anew with it

  Bindable<FTUEPhaseTypes> CurrentPhase;
  Bindable<int> CurrentStep{-1};  // -1 outside of its phases
  /// Its phases are over, or it was switched off in one of them.
  SceneEvent<> onEnded;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override { Deactivate(); }

 private:
  void OnPhaseChanged();
  void ShowStep();
  void Deactivate();
};
