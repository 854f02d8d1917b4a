#pragma once

#include <functional>

#include "protocol/EffectDefinitions.h"
#include "world/LocalWorld.h"

/// What makes the player better beside what he has built and researched: his membership, his hero
/// and what that wears, and the tonics that he has taken. Each feature adds its own.
struct Boosts {
  using Effects = std::vector<Server::EffectDefinition>;

  explicit Boosts(const LocalWorld&) {}

  Effects Now() const {
    Effects all;
    for (const auto& source : sources) {
      const Effects some = source();
      all.insert(all.end(), some.begin(), some.end());
    }
    return all;
  }

  std::vector<std::function<Effects()>> sources;
};
