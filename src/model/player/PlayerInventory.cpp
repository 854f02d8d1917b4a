// What the player owns.
#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/FlagTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceData.h"
#include "model/heroes/CraftingState.h"
#include "model/notifications/NotificationState.h"
#include "model/player/Player.h"
#include "model/player/ResourceInventoryInfo.h"
#include "model/store/StoreBundleState.h"
#include "protocol/Resources.h"

namespace {

NotificationBadges BadgeOf(const ResourceDefinition& definition) {
  // These four classes have badges of their own whatever their flags say; the flag decides for the
  // rest only.
  switch (definition.behaviour) {
    case ResourceClasses::CraftingRecipe:
      return NotificationBadges::UnseenRecipes;
    case ResourceClasses::CraftingMaterial:
      return NotificationBadges::UnseenMaterials;
    case ResourceClasses::HeroEquippable:
      return NotificationBadges::UnseenEquipment;
    case ResourceClasses::LootPack:
      return NotificationBadges::UnopenedPacks;
    default:
      return definition.Flags[FlagTypes::ShowInInventory] ? NotificationBadges::UnseenInventoryItems
                                                          : NotificationBadges::None;
  }
}

}  // namespace

void Player::SetPlayerResources(const Server::UpdatePlayerResources& update) {
  // A full push replaces everything. The ticking list has to go too, or entries no longer in the
  // inventory would go on ticking.
  if (update.resetMissing) {
    resources_.Clear();
    tickingResources_.clear();
  }
  for (const Server::ResourceInventoryInfo& record : update.resources) {
    // A known entry is updated in place, so whoever holds a reference to it sees the new amount.
    Ref<ResourceInventoryInfo> entry = resources_[record.type];
    if (entry) {
      entry->Set(record);
    } else {
      entry = New<ResourceInventoryInfo>(record);
      resources_.Set(record.type, entry);
    }
    const Ref<ResourceDefinition> definition = GameDefinitions::Resources[record.type];
    // The search keeps an entry from being listed twice, which would make it tick twice a second
    // after a repeated push.
    if (definition && definition->tick && std::ranges::count(tickingResources_, entry) == 0) {
      tickingResources_.push_back(entry);
    }
    // Power comes as a resource as well, and the field must follow it.
    if (record.type == ::Resources::Power) Power = ToInt(entry->CurrentAmount);
  }
  if (update.resetMissing) {
    // After a full push each type that can be owned gets an entry, even if the server didn't name
    // it. Those filled above are left alone, because GetInventoryInfo adds only what is missing.
    for (const auto& [type, definition] : GameDefinitions::Resources) {
      if (definition->MaxAmount() >= 1) GetInventoryInfo(type);
    }
  }
  NetworkUpdateReceived();
  OnUpdated();
}

void Player::TickResourcesByOneSecond() {
  for (const Ref<ResourceInventoryInfo>& entry : tickingResources_) entry->Tick();
}

std::int32_t Player::GetResourceCurrentAmount(::Resources type, int level,
                                              bool levelOrHigher) const {
  const Ref<ResourceInventoryInfo>& entry = resources_[type];
  if (!entry) return 0;
  return ToInt(levelOrHigher ? entry->GetAmountAtLevelOrHigher(level)
                             : entry->GetAmountAtLevel(level));
}

double Player::GetResourceCurrentAmountAsDouble(::Resources type, int level) const {
  const Ref<ResourceInventoryInfo>& entry = resources_[type];
  return entry ? entry->GetAmountAtLevel(level) : 0;
}

Ref<ResourceInventoryInfo> Player::GetNonZeroResourceAtLevel(::Resources type, int level,
                                                             bool levelOrHigher) const {
  const Ref<ResourceInventoryInfo>& entry = resources_[type];
  if (!entry) return {};
  // The range may be empty. With a highest defined level of 6, level 3 searches 3 to 6, or just 3
  // without levelOrHigher; level 8 gives a last of 6, so the loop doesn't run and nothing is
  // found.
  const int last =
      levelOrHigher ? entry->MaxDefinedLevel() : std::min(level, entry->MaxDefinedLevel());
  for (; level <= last; ++level) {
    if (entry->GetAmountAtLevel(level) > 0) return New<ResourceInventoryInfo>(entry, level);
  }
  return {};
}

Ref<ResourceInventoryInfo> Player::GetOptimalResource(::Resources type, int minLevel, int maxLevel,
                                                      bool doNotExceed) const {
  // The top of the range is tried first. Unless doNotExceed is set, the first stocked level above
  // it serves too.
  if (auto best = GetNonZeroResourceAtLevel(type, maxLevel, !doNotExceed)) return best;
  const Ref<ResourceInventoryInfo>& entry = resources_[type];
  // Falls back to the best level there is: for a range of 2 to 5 with 4 as the highest available,
  // 4 is taken; with 1, nothing.
  if (!entry || entry->MaxAvailableLevel() < minLevel) return {};
  return New<ResourceInventoryInfo>(entry, entry->MaxAvailableLevel());
}

Ref<ResourceInventoryInfo> Player::GetInventoryInfo(::Resources type) {
  // Unlike the const lookups, which leave a missing type missing, this stores an entry, so the
  // result is never null.
  if (!resources_.ContainsKey(type)) resources_.Set(type, New<ResourceInventoryInfo>(type, 0));
  return resources_[type];
}

DictionaryWithDefault<NotificationBadges, int> Player::GetNumberOfUnseenInventoryItems() const {
  DictionaryWithDefault<NotificationBadges, int> counts;
  for (const auto& [type, entry] : resources_) {
    const int amount = ToInt(entry->CurrentAmount);
    const Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
    // Fractions below one whole item don't count, and the definition is needed by the lines that
    // follow.
    if (amount < 1 || !definition) continue;
    if (!StoreBundleState::RestrictionSatisfied(definition->restriction)) continue;
    const NotificationBadges badge = BadgeOf(*definition);
    // Adds up items, not kinds: 3 of one recipe and 2 of another make 5.
    if (badge != NotificationBadges::None) counts.Set(badge, counts[badge] + amount);
  }
  return counts;
}

bool Player::CanCraft() const {
  // One craft at a time. Otherwise a single recipe in stock is enough; materials are not looked at
  // here.
  if (CraftingState && CraftingState->IsRunning()) return false;
  for (const auto& [type, entry] : resources_) {
    if (entry->Class == ResourceClasses::CraftingRecipe && entry->CurrentAmount > 0) return true;
  }
  return false;
}

void Player::ProcessTransaction(const DictionaryWithDefault<::Resources, std::int32_t>& costs) {
  for (const auto& [type, cost] : costs) {
    const Ref<ResourceInventoryInfo>& entry = resources_[type];
    // Stops at zero: a cost of 50 from a stock of 30 leaves 0, not -20. Types without an entry are
    // skipped, and no OnUpdated is raised.
    if (entry) entry->CurrentAmount = std::max(entry->CurrentAmount - cost, 0.0);
  }
}

float Player::GetOwnTradeEfficiency() const {
  // The setting is in percent, so 25 becomes 0.25. It is applied to the local player only; others
  // get 0.
  return IsMe()
             ? GameDefinitions::GlobalSettingAsFloat(GlobalSettings::ResourceTradeRateBonus) / 100
             : 0;
}

float Player::GetAllianceTradeEfficiency() const {
  const Ref<AllianceData> alliance = IsMe() ? Alliance() : nullptr;
  return alliance ? alliance->TradeEfficiencyBonus : 0;
}

float Player::GetTotalTradeEfficiency() const {
  const float own = GetOwnTradeEfficiency();
  // The alliance's bonus works on what the own one leaves: 0.2 and 0.5 give 0.2 + 0.8 * 0.5 = 0.6,
  // not 0.7. As long as neither exceeds 1, the total doesn't either.
  return own + (1 - own) * GetAllianceTradeEfficiency();
}
