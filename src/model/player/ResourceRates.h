#pragma once

#include <cstdint>

struct ResourceDefinition;

/// What resources yield to the local player, with the part of his alliance.
struct ResourceRates {
  /// In an hour.
  static int HourlyResourceRate(const ResourceDefinition& resource);
  /// What the alliance adds to that.
  static float AllianceBonusRate(const ResourceDefinition& resource);

  /// The share of resources that is left when they are turned into mana, from 0 to 1.
  static float ManaConversionRate();
  static float ManaConversionBaseRate();
  static float ManaConversionAllianceBonus();
  static std::int64_t ConvertResourcesToMana(std::int64_t total);
  /// 0 where nothing can be turned into mana.
  static std::int64_t ConvertManaToResources(std::int64_t mana);
};
