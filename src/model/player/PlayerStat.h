#pragma once

#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"

struct StatDefinition;
enum class Stats : std::int32_t;

/// One figure of a player, and when the server told it.
struct PlayerStat {
  Stats StatType{};
  std::int32_t Value = 0;
  DateTime LastUpdated;  // the earliest moment for one that was never told

  /// It should be asked for again.
  bool IsStale() const;
  /// None where the server defines none.
  Ref<StatDefinition> Definition() const;
};
