#pragma once

#include <string>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

class TileView;
enum class FTUETypes : std::int32_t;
enum class GuiPageIdentifier : std::int32_t;

/// What scenes that take part in a tutorial's phase wire to their buttons and animations. The steps
/// that it counts go by the names of its parent and its object.
class FTUEActions : public Component {
 public:
  /// Whether the server still has to say what follows the phase.
  Bindable<bool> CompletingPhase;
  Handle<TileView> tileView;  ///< for AttackTileWithFTUEUnit

  void IncrementCurrentStep();
  /// Counts a step, or asks for the next phase.
  void IncrementCurrentPhase(bool phaseComplete);
  void SetCurrentStep(int step);
  void ResetCurrentPhaseStep();
  void StartTutorial(FTUETypes type);
  void LoadSceneID(GuiPageIdentifier page);
  /// For a command that waits for that name.
  void SendFTUEActionEvent(const std::string& name);

  /// Some of the tiles that the tutorial shows the player are not his yet.
  bool CheckRemainingAttackableTiles() const;
  /// Sends the first squad that can go.
  void AttackTileWithFTUEUnit();
};
