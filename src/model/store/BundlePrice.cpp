/*
 * Turns an amount of a resource into purchases and adds up their prices. Split chooses from the
 * sources that StoreBundleState lists for the resource, and Of prices each choice by its bundle or
 * its item.
 */
#include "model/store/BundlePrice.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/language/Numbers.h"
#include "engine/values/EnumInfo.h"
#include "enums/Resources.h"
#include "model/player/PremiumPrice.h"
#include "model/store/StoreBundleState.h"

namespace {

float PriceOf(const ResourceSource& source, int count) {
  if (source.ItemId != Resources()) return float(PremiumPrice::Of(source.ItemId, float(count)));
  const auto bundle = StoreBundleState::Instance->StoreBundles[source.BundleId];
  // A bundle that is unknown or has no cost adds 0 to the sum. Otherwise its first cost counts.
  const bool hasPrice = bundle && !bundle->ResourceCost.empty();
  return hasPrice ? float(bundle->ResourceCost.front().Amount) * float(count) : 0;
}

}  // namespace

int BundlePrice::Of(Resources type, float amount) {
  float sum = 0;
  for (const Purchase& purchase : Split(type, amount)) {
    sum += PriceOf(purchase.source, purchase.count);
  }
  // Rounded once, after adding, so that fractions of single purchases are not lost.
  return RoundToInt(sum);
}

std::vector<BundlePrice::Purchase> BundlePrice::Split(Resources type, float amount) {
  // Written as a negation so that NaN ends here too.
  if (!(amount > 0)) return {};
  const std::vector<ResourceSource>& sources = StoreBundleState::Instance->GetSources(type);
  if (sources.empty()) throw std::invalid_argument("No lookup defined for: " + EnumName(type));
  // Relies on the sources being sorted by ascending Amount, as does the search for the smallest
  // fit below.
  const ResourceSource& largest = sources.back();
  // One less than the rounded-up count, so that the rest is never 0. With sources of 100, 500 and
  // 1000, an amount of 2300 gives 2 whole and a rest of 300, covered by a 500; 2000 gives 1 whole
  // and a rest of 1000.
  const int whole = std::max(0, ToInt(std::ceil(amount / float(largest.Amount))) - 1);
  const float rest = amount - float(whole) * float(largest.Amount);
  const auto last = std::ranges::find_if(
      sources, [&](const ResourceSource& source) { return float(source.Amount) >= rest; });
  // If the rest needs the largest source too, both purchases become one: 2000 is bought as 2 of
  // 1000.
  if (last == sources.end() || &*last == &largest) return {{largest, whole + 1}};
  if (whole == 0) return {{*last, 1}};
  return {{largest, whole}, {*last, 1}};
}
