#include "world/game/GameSettings.h"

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
  return found == all_.end() ? 0 : found->second;
}
