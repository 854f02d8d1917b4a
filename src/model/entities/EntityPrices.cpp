// What the levels of entities ask for, and whether the player has it.
#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "enums/GlobalSettings.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/player/PremiumPrice.h"
#include "model/player/PrerequisiteProgress.h"

namespace {

bool IsMet(const Prerequisite& needed, bool allowShortfallCovering, bool onlyCheckNonResources) {
  const int count = PrerequisiteProgress::CurrentCount(needed);
  // Here the count is of what still has to go, so the condition holds at zero, whatever
  // needed.count says.
  if (needed.prerequisiteType == PrerequisiteTypes::EntityRemoval) return count <= 0;
  if (needed.prerequisiteType != PrerequisiteTypes::ResourceAmount)
    return PrerequisiteProgress::IsMet(needed);
  // A resource passes if it is not to be checked, if there is enough of it, or if the caller
  // allows a shortfall and this cost does too. With 60 of 100, only the first and last can help.
  return onlyCheckNonResources || count >= needed.count ||
         (allowShortfallCovering && needed.CanCoverShortfall);
}

/// How much of a cost has to be bought with gold.
float AmountToBuy(const Prerequisite& cost) {
  // Under this setting the stock does not count and the whole cost is bought.
  if (GameDefinitions::GlobalSettingAsBool(GlobalSettings::EntityInstantIgnoresResources))
    return float(cost.count);
  const double stock = PlayerState::me->GetResourceCurrentAmountAsDouble(cost.resource);
  // A cost of 500 with 300 in stock leaves 200 to buy; with 800 in stock it is 0, never negative.
  return float(std::max(0.0, double(float(cost.count)) - stock));
}

bool CanBeBought(Resources resource) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[resource];
  return definition && definition->premiumCurrency != Resources::Nothing;
}

int PriceOf(const Ref<EntityUpgradeDefinition>& level, bool onlyWhatCanBeBought) {
  if (!level || !PlayerState::me) return 0;
  // The time is priced like a resource, and the cost of each resource is added to it.
  int price = PremiumPrice::Of(Resources::Duration, float(level->duration));
  for (const Prerequisite& cost : level->Prerequisites) {
    if (cost.prerequisiteType != PrerequisiteTypes::ResourceAmount) continue;
    // What has no premium currency is left out of the sum and does not make the price fail.
    if (onlyWhatCanBeBought && !CanBeBought(cost.resource)) continue;
    price += PremiumPrice::Of(cost.resource, AmountToBuy(cost));
  }
  return price;
}

}  // namespace

bool EntityState::PrerequisitesMet(const Ref<EntityUpgradeDefinition>& level,
                                   bool allowShortfallCovering, bool onlyCheckNonResources) {
  if (level)
    return PrerequisitesMet(level->Prerequisites, allowShortfallCovering, onlyCheckNonResources);
  VNOutput::LogError("Upgrade definition data not specified.");
  return false;
}

bool EntityState::PrerequisitesMet(const std::vector<Prerequisite>& prerequisites,
                                   bool allowShortfallCovering, bool onlyCheckNonResources) {
  // Before there is a player, everything counts as met, and so does an empty list. CanAfford()
  // answers false without a player instead.
  return !PlayerState::me || std::ranges::all_of(prerequisites, [&](const Prerequisite& needed) {
    return IsMet(needed, allowShortfallCovering, onlyCheckNonResources);
  });
}

bool EntityState::CanAfford(const Ref<EntityUpgradeDefinition>& level, bool instant) {
  if (!level || !PlayerState::me) return false;
  if (!instant) return PrerequisitesMet(level, false, false);
  // The instant way compares only gold with the price; the prerequisites themselves are not asked.
  const int price = MainSkipCost(level);
  // A price of 0 is affordable without a look at the gold.
  return price < 1 || PlayerState::me->GetResourceCurrentAmount(Resources::Gold) >= price;
}

// Counts every resource cost, including those that can't be bought, so it is the sum to show for
// the whole level rather than the one that CanAfford() uses.
int EntityState::SkipCost(const Ref<EntityUpgradeDefinition>& level) {
  return PriceOf(level, false);
}
int EntityState::MainSkipCost(const Ref<EntityUpgradeDefinition>& level) {
  return PriceOf(level, true);
}
