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
  for (float percent : outputChance) outputChances.push_back(std::clamp(percent / 100, 0.0f, 1.0f));
}
