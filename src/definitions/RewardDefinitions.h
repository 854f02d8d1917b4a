/*
 * Turns the server's records for VIP levels and daily rewards into the client's types. The base
 * takes the whole record first, and the derived members then move its nested lists into typed
 * definitions.
 */
#pragma once

#include "definitions/EffectDefinitions.h"
#include "protocol/RewardDefinitions.h"

struct VipLevelDefinition : Definition<Server::VipLevelDefinition> {
  // The lower-case lists are the base's own fields and are moved from here, so read Effects and
  // Rewards afterwards.
  explicit(false) VipLevelDefinition(Server::VipLevelDefinition record)
      : Definition(std::move(record)),
        Effects(definitions::MakeAll<EffectDefinition>(std::move(effects))),
        Rewards(definitions::MakeAll<EffectDefinition>(std::move(rewards))) {}
  std::vector<EffectDefinition> Effects;  // while the player has the level
  std::vector<EffectDefinition> Rewards;  // once, on reaching it
};

struct DailyRewardDefinition : Definition<Server::DailyRewardDefinition> {
  explicit(false) DailyRewardDefinition(Server::DailyRewardDefinition record)
      : Definition(std::move(record)),
        Resources(definitions::MakeAll<ResourceAmount>(std::move(rewards))) {}
  std::vector<ResourceAmount> Resources;
};

/// How a buff goes with others.
struct BuffLimitationDefinition : Definition<Server::BuffLimitationDefinition> {
  using Definition::Definition;
};
