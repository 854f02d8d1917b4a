#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"

enum class FTUETypes : std::int32_t;

/// Which tutorials may start, as far as the client can tell, and which are over.
class TutorialStart {
 public:
  /// The rest of what its definition asks for, the server sees to.
  static bool ValidateFTUEType(FTUETypes type);

  /// There is somebody to lead the player. The tutorial's room says so; without, none starts.
  static Global<bool> CanLead;
  /// Raised by that room, too.
  static Global<Event<FTUETypes>> OnTutorialComplete;
};
