#pragma once

#include <optional>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class CityTiles : std::int32_t;
enum class MonsterTypes : std::int32_t;
enum class Rarities : std::int32_t;

/// What entities ask of the rooms and states that know cards, the alliance's help and the city's
/// screen, which fill it in.
struct EntityFacts {
  struct SkillOwner {
    MonsterTypes race;
    Rarities rarity;
  };

  /// The player's monster that has the skill, or the skill slot, with this id.
  static Global<Callback<std::optional<SkillOwner>(const std::string& skillId)>> OwnerOfSkill;
  /// The alliance has been asked to help with this entity and has not finished yet.
  static Global<Callback<bool(const std::string& entityId)>> AllianceHelpRequested;
  /// Selects what stands on a tile of the city; false while the city is not shown yet.
  static Global<Callback<bool(CityTiles tile)>> SelectCityTile;
};
