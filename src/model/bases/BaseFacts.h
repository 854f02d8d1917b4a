#pragma once

#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

/// What bases ask of the states that know the city's entities and the squads, which fill it in.
struct BaseFacts {
  struct Troops {
    int count = 0;
    int inProduction = 0;  // on top of them
  };

  /// An upgrade of this entity is under way.
  static Global<Callback<bool(const std::string& entityId)>> IsUpgrading;
  /// None for a squad that is not known.
  static Global<Callback<Troops(const std::string& squadId)>> TroopsOfSquad;
};
