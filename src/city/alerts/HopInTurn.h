#pragma once

#include "engine/animation/Animator.h"

/// On what floats over the city and waits for the player: plays the object's animator again now and
/// then, and never that of two at a time.
class HopInTurn : public Listed<HopInTurn> {
 public:
  float secondsBetweenHops = 2;

 protected:
  void OnEnable() override;

 private:
  Task Hop();
};
