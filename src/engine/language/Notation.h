#pragma once

#include <string>
#include <vector>

#include "engine/values/Global.h"

/// How a language writes figures and dates.
struct Notation {
  std::string group = ",", decimal = ".";
  std::vector<std::string> months;  ///< short, from January on; none: the English ones

  /// That of the player's language, by which the patterns N1, #,##0.0 and MMM go.
  static Global<Notation> ofPlayer;
};
