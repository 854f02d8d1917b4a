#pragma once

#include <vector>

#include "engine/values/Trackable.h"

class FTUEGuidedPhase;
enum class GuiPageIdentifier : std::int32_t;

/// While a step waits for the player and he can use the pages: hides what covers them as soon as he
/// opens others, and shows it again when he is back.
class GuidedHideable : public Trackable {
 public:
  explicit GuidedHideable(const FTUEGuidedPhase& phase);

 private:
  void Update();
  bool IsBack() const;

  const FTUEGuidedPhase& phase_;
  bool isAtPlace_ = false;  // which is known once nothing is being loaded any more
  std::vector<GuiPageIdentifier> place_;
};
