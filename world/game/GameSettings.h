#pragma once

#include <map>

#include "world/LocalWorld.h"

enum class GlobalSettings : std::int32_t;

/// What the definitions set for the whole game.
class GameSettings {
 public:
  explicit GameSettings(const LocalWorld& world);

  /// 0 for what is not set, or no number.
  double operator[](GlobalSettings setting) const;

 private:
  std::map<GlobalSettings, double> all_;
};
