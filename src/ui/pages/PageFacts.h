#pragma once

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

/// What the pages ask of the rooms above theirs, which fill it in.
struct PageFacts {
  /// The tutorial leads the player: the back key does nothing.
  static Global<Callback<bool()>> TutorialBlocksInterface;
};
