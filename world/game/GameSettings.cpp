/*
 * Keeps the game's settings as numbers and adds the player's gains only when one is read, so that
 * a gain set later shows at once.
 */
#include "world/game/GameSettings.h"

#include <algorithm>
#include <cstdlib>

#include "enums/GlobalSettings.h"
#include "protocol/Definitions.h"

GameSettings::GameSettings(const LocalWorld& world) {
  for (const auto& one : world.Read<Server::UpdateGameDefinitions>("definitions").globalSettings) {
    all_[one.type] = std::strtod(one.value.value_or("").c_str(), nullptr);
  }
}

double GameSettings::operator[](GlobalSettings setting) const {
  const auto found = all_.find(setting);
  const double given = found == all_.end() ? 0 : found->second;
  const auto gain = gains_.find(setting);
  // A gain may be negative: 20 given and a gain of -30 make 0.
  return gain == gains_.end() ? given : std::max(0.0, given + gain->second);
}

double GameSettings::TimeLeft(GlobalSettings percent) const {
  // 25 percent leave 0.75 of the time, and 100 or more leave nothing.
  return std::max(0.0, 1 - (*this)[percent] / 100);
}

double GameSettings::ManaRate() const {
  using enum GlobalSettings;
  const GameSettings& all = *this;
  return (all[ManaConversionEfficiencyPercent] + all[ManaConversionEfficiencyBonus] +
          all[ManaConversionEfficiencyBonusHero]) /
         100;
}
