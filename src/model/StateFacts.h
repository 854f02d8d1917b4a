#pragma once

#include <optional>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class MonsterTypes : std::int32_t;
enum class Rarities : std::int32_t;

/// What a state asks of others that lie above it: bases of entities and squads, entities of cards
/// and of the alliance. Those fill it in.
struct StateFacts {
  struct Troops {
    int count = 0;
    int inProduction = 0;  // on top of them
  };
  struct SkillOwner {
    MonsterTypes race;
    Rarities rarity;
  };

  /// An upgrade of this entity is under way.
  static Global<Callback<bool(const std::string& entityId)>> IsUpgrading;
  /// None for a squad that is not known.
  static Global<Callback<Troops(const std::string& squadId)>> TroopsOfSquad;
  /// The player's monster that has the skill, or the skill slot, with this id.
  static Global<Callback<std::optional<SkillOwner>(const std::string& skillId)>> OwnerOfSkill;
  /// The alliance has been asked to help with this entity and has not finished yet.
  static Global<Callback<bool(const std::string& entityId)>> AllianceHelpRequested;
};
