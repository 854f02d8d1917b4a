#pragma once

#include <optional>

#include "core/DictionaryWithDefault.h"
#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "model/map/IntVector2.h"

struct MonumentTierDefinition;
enum class MonumentStates : std::int32_t;
enum class Resources : std::int32_t;
namespace Server {
struct AllianceMonumentUpdate;
}

/// The monument of an alliance at one moment. It never changes: the next push brings another one.
struct Monument {
  explicit Monument(const Server::AllianceMonumentUpdate& update);

  bool Exists = false;
  std::string CreatedByPlayerId;
  std::int32_t GuardianSouls = 0;
  std::int32_t Level = 0;
  std::optional<IntVector2> Location;
  std::string Id;
  MonumentStates State;
  DictionaryWithDefault<Resources, std::int64_t> ResourceTotals;  // what members have given
  std::int32_t MonumentTokens = 0;
  bool IsTeleporting = false;
  IntVector2 TeleportingToLoc;
  DateTime TeleportPreparationEndTime, TeleportCooldownEndTime;

  /// None for a level that is not defined.
  Ref<MonumentTierDefinition> Tier() const;
  /// The present one at the highest level.
  Ref<MonumentTierDefinition> NextTier() const;
  bool IsAtMaxLevel() const;
};
