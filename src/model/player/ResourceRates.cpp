/*
 * Computes hourly production and the exchange of resources for mana from global settings and the
 * local player's alliance. HourlyResourceRate adds the alliance's part to the base rate, and both
 * conversions go through ManaConversionRate, so they use the same rate in opposite directions.
 * Without a player or an alliance the bonuses are 0.
 */
#include "model/player/ResourceRates.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"
#include "model/alliance/AllianceData.h"
#include "model/player/PlayerState.h"

namespace {

Ref<AllianceData> OwnAlliance() { return PlayerState::me ? PlayerState::me->Alliance() : nullptr; }

}  // namespace

int ResourceRates::HourlyResourceRate(const ResourceDefinition& resource) {
  // Rounded down after adding, so fractions count together: 10.5 and 0.75 give 11.
  return FloorToInt(AllianceBonusRate(resource) + resource.BaseHourlyRate());
}

float ResourceRates::AllianceBonusRate(const ResourceDefinition& resource) {
  using enum GlobalSettings;
  const Ref<AllianceData> alliance = OwnAlliance();
  const float bonus = alliance ? alliance->HarvestEfficiencyBonuses[resource.type] : 0;
  return bonus * (GameDefinitions::GlobalSettingAsFloat(GuildHallHarvestBonusRate) / 100) *
         GameDefinitions::GlobalSettingAsFloat(AllianceHarvestBonusScaling);
}

float ResourceRates::ManaConversionBaseRate() {
  using enum GlobalSettings;
  const int percent = GameDefinitions::GlobalSettingAsInt(ManaConversionEfficiencyPercent) +
                      GameDefinitions::GlobalSettingAsInt(ManaConversionEfficiencyBonus) +
                      GameDefinitions::GlobalSettingAsInt(ManaConversionEfficiencyBonusHero);
  return float(percent) / 100;
}

float ResourceRates::ManaConversionAllianceBonus() {
  const Ref<AllianceData> alliance = OwnAlliance();
  // The cap keeps the bonus from closing more than the whole gap between the base rate and 1.
  return alliance ? std::min(1.0f, alliance->AlchemyEfficiencyBonus) : 0;
}

float ResourceRates::ManaConversionRate() {
  const float base = ManaConversionBaseRate();
  // The bonus closes part of the gap to 1: a base of 0.6 and a bonus of 0.25 give 0.7.
  return base + (1 - base) * ManaConversionAllianceBonus();
}

std::int64_t ResourceRates::ConvertResourcesToMana(std::int64_t total) {
  return ToInt<std::int64_t>(float(total) * ManaConversionRate());
}

std::int64_t ResourceRates::ConvertManaToResources(std::int64_t mana) {
  const float rate = ManaConversionRate();
  return rate > 0 ? ToInt<std::int64_t>(float(mana) / rate) : 0;
}
