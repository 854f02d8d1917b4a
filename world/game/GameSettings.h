#pragma once

#include <map>

#include "world/LocalWorld.h"

enum class GlobalSettings : std::int32_t;

/// What the definitions set for the whole game, and what the player has gained on it.
class GameSettings {
 public:
  explicit GameSettings(const LocalWorld& world);

  /// 0 for what is not set, or no number.
  double operator[](GlobalSettings setting) const;
  /// What is left of a time that this makes so many percent shorter.
  double TimeLeft(GlobalSettings percent) const;
  /// The part of other resources that becomes mana.
  double ManaRate() const;

  /// By so much it is more than the definitions say, and never less than nothing.
  void SetGain(GlobalSettings setting, double gain) { gains_[setting] = gain; }

 private:
  std::map<GlobalSettings, double> all_, gains_;
};
