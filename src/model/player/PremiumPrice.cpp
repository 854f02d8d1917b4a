/*
 * Works out gold prices from a resource's definition, or leaves them to the store's callback where
 * the resource is sold in bundles.
 */
#include "model/player/PremiumPrice.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/Resources.h"

Global<Callback<int(Resources, float)>> PremiumPrice::OfBundles;

bool PremiumPrice::Exists(Resources resource) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[resource];
  return definition && definition->premiumCurrency != Resources() &&
         definition->premiumCurrency != Resources::Nothing;
}

int PremiumPrice::Of(Resources resource, float amount) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[resource];
  if (!definition) return 0;
  if (definition->convertWithBundles) return OfBundles(resource, amount);
  // Zero needs its own case, since a power with exponent 0 would make it cost 1.
  if (amount == 0 || std::isnan(amount)) return 0;
  // A negative base with a fractional exponent would give NaN, so the sign is put back afterwards:
  // -8 with multiplier 0.5 and exponent 1 costs -4.
  const float price = std::pow(std::abs(amount) * definition->premiumCostMultiplier,
                               definition->premiumCostExponent);
  const int rounded = RoundToInt<int>(price);
  return amount < 0 ? -rounded : rounded;
}
