/*
 * Turns server records for hero portraits and crafting recipe levels into forms that are easier to
 * query. Portrait lists become lookups by hero state; output percentages become fractions, from
 * which the chance and range queries are answered.
 */
#include "definitions/HeroDefinitions.h"

#include <algorithm>

HeroAvatarDefinition::HeroAvatarDefinition(Server::HeroAvatarDefinition record)
    : Definition(std::move(record)) {
  auto byState = [](const std::vector<Server::Avatar>& list) {
    return definitions::ByKind(list, &Server::Avatar::state, &Server::Avatar::crc);
  };
  Avatars = byState(avatar);
  AvatarThumbs = byState(avatarThumb);
  AvatarBackgrounds = byState(avatarBackground);
}

CraftingRecipeLevelDefinition::CraftingRecipeLevelDefinition(
    Server::CraftingRecipeLevelDefinition record)
    : Definition(std::move(record)) {
  // Clamped, so 25 becomes 0.25 and 150 becomes 1.
  for (float percent : outputChance) outputChances.push_back(std::clamp(percent / 100, 0.0f, 1.0f));
}

CraftingRecipeLevelDefinition::LevelRange
CraftingRecipeLevelDefinition::GetDefinedOutputLevelRange() const {
  LevelRange range;
  for (int level = 1; level <= int(outputChances.size()); ++level) {
    if (GetChanceOfLevelOutput(level) <= 0) continue;
    // Levels start at 1, so 0 still means none found; chances of 0, 0.25 and 0.75 give 2 to 3.
    if (range.lowest == 0) range.lowest = level;
    range.highest = level;
  }
  return range;
}

float CraftingRecipeLevelDefinition::GetChanceOfLevelOutput(int level) const {
  return level >= 1 && level <= int(outputChances.size()) ? outputChances[std::size_t(level - 1)]
                                                          : 0;
}
