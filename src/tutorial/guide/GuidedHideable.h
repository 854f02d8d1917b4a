#pragma once

#include <vector>

#include "engine/values/Task.h"

class FTUEGuidedPhase;
enum class GuiPageIdentifier : std::int32_t;

/// While a step waits for the player and he can use the pages: hides what covers them as soon as he
/// opens others, where he can use everything, and shows it again when he is back.
class GuidedHideable : public Trackable {
 public:
  /// Begins where the player is now, which is known as soon as nothing is being loaded.
  explicit GuidedHideable(FTUEGuidedPhase& phase);
  static Wait WaitForLoadingComplete();

 private:
  void Update();
  bool IsBack() const;

  FTUEGuidedPhase& phase_;
  std::vector<GuiPageIdentifier> place_;  // what was open at first
};
