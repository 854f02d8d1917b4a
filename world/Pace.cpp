/*
 * Multiplies the durations in the game's definitions by one factor, in place. Numbers go through
 * Of, which rounds and keeps at least 1; global settings are texts and go through Times, which
 * does neither. Applying it twice to the same definitions would shorten them twice.
 */
#include "world/Pace.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "enums/GlobalSettings.h"

namespace {

using enum GlobalSettings;

/// Settings that say how long something takes, or how much time is left when it may be ended.
constexpr GlobalSettings kDurations[] = {WorldTimeScale,
                                         SkillResearchDurationBase,
                                         EntityFreeCompletionTime,
                                         ResearchFreeCompletionTime,
                                         SkillFreeCompletionTime,
                                         QuickReturnFreeTimeSeconds,
                                         QuickReturnTimeStepSeconds,
                                         ProductionFacilityOversightDuration,
                                         ProductionFacilityOversightCooldown,
                                         EntrenchmentPreparationDurationSeconds,
                                         EntrenchmentDurationSeconds,
                                         EntrenchmentCooldownDurationSeconds,
                                         EntrenchmentEmergencyDurationSeconds,
                                         EntrenchmentEmergencyCooldownDurationSeconds,
                                         AllianceJoinCooldownDurationSeconds,
                                         EntityBuildingAlertCooldownSeconds,
                                         BallistaInterceptionDurationSeconds,
                                         BallistaInterceptionCooldownDurationSeconds,
                                         ReleaseLandTimeSeconds,
                                         ArkPreparationTime,
                                         RuinSpawnFrequency,
                                         RaidBossSpawnFrequency};

template <class Seconds>
void Shorten(Seconds& duration) {
  duration = Seconds(Pace::Of(duration));
}

// "3600" at 0.001 gives "3.6". Text that doesn't begin with a number makes std::stod throw.
std::string Times(const std::string& value, double factor) {
  std::ostringstream text;
  text << std::stod(value) * factor;
  return text.str();
}

}  // namespace

std::int64_t Pace::Of(std::int64_t duration) {
  // The sign is put aside first, so that the least amount of 1 holds on both sides of 0: at 0.001,
  // -200 becomes -1, not 0.
  if (duration < 0) return -Of(-duration);
  return duration == 0 ? 0 : std::max<std::int64_t>(1, std::llround(double(duration) * factor));
}

void Pace::Apply(Server::UpdateGameDefinitions& definitions) {
  // Besides saving work, this leaves the texts of the settings exactly as they were written.
  if (factor == 1) return;
  for (Server::EntityDefinition& entity : definitions.entities) {
    for (Server::EntityUpgradeDefinition& step : entity.upgrades) Shorten(step.duration);
  }
  for (auto& recipe : definitions.craftingRecipes) Shorten(recipe.duration);
  for (auto& level : definitions.arkLevels) Shorten(level.redeployTime);
  // These are minutes, and at least 1 remains: 30 at 0.01 would be 0.3 and becomes 1.
  for (auto& level : definitions.heroLevels) Shorten(level.resurrectionTimeMinutes);
  for (Server::TeleportDefinition& teleport : definitions.teleports) {
    Shorten(teleport.preparationTime);
    Shorten(teleport.cooldownTime);
    Shorten(teleport.cooldownTimeCancelled);
  }
  for (Server::Settings& setting : definitions.globalSettings) {
    // A speed goes the other way: at 0.1 it is multiplied by 10, so that the journey takes a tenth
    // of the time. It must stay out of kDurations, or the second step would undo this.
    if (setting.type == ArkTravelSpeed) setting.value = Times(setting.value.value(), 1 / factor);
    if (std::ranges::count(kDurations, setting.type) == 0) continue;
    setting.value = Times(setting.value.value(), factor);
  }
}
