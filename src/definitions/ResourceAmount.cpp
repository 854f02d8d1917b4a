/*
 * Converts, scales, orders and pairs resource amounts. Ordering goes through
 * ResourceDefinition::Compare and so depends on the loaded resource definitions.
 */
#include "definitions/ResourceAmount.h"

#include <cmath>
#include <compare>

#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/Resources.h"

ResourceAmount::ResourceAmount(const Server::ResourceAmount& record, std::int32_t importance)
    : ResourceAmount(record.type, static_cast<std::int32_t>(record.amount), record.level,
                     importance) {}

ResourceAmount ResourceAmount::Gold(std::int32_t amount) { return {Resources::Gold, amount}; }

ResourceAmount operator*(const ResourceAmount& a, float times) {
  // Floor before ToInt rounds towards negative infinity: 7 * 0.5 gives 3, and -3 * 0.5 gives -2.
  return {a.Type, ToInt(std::floor(float(a.Amount) * times))};
}

int ResourceAmount::Compare(const ResourceAmount& a, const ResourceAmount& b) {
  // Comparing rather than subtracting avoids overflow for values far apart.
  auto sign = [](std::int32_t x, std::int32_t y) { return (x > y) - (x < y); };
  if (int order = sign(a.Importance, b.Importance)) return order;
  if (int order = ResourceDefinition::Compare(a.Type, b.Type)) return order;
  if (int order = sign(a.Level, b.Level)) return order;
  return sign(a.Amount, b.Amount);
}

std::vector<ResourceAmount> PairAmounts(const std::vector<Resources>& types,
                                        const std::vector<std::int32_t>& amounts) {
  std::vector<ResourceAmount> pairs;
  for (std::size_t i = 0; i < types.size(); ++i) {
    // Surplus amounts are dropped and a missing one becomes 0, so two types with the single amount
    // 5 give 5 and 0.
    pairs.emplace_back(types[i], i < amounts.size() ? amounts[i] : 0);
  }
  return pairs;
}
