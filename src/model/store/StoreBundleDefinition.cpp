/*
 * Holds the store's offers and keeps them current as server records arrive. Refresh overwrites the
 * raw fields of a bundle or tier, then rebuilds the lists derived from them, such as costs and
 * contents, so these must not be edited on their own. Tiers that the bundle already knows are
 * updated in place. The remaining methods answer questions about price, kind and order from that
 * data.
 */
#include "model/store/StoreBundleDefinition.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/DiscountTypes.h"
#include "enums/Monsters.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

namespace {

// Takes 64 bits, so that differences of 32-bit values can't overflow if the callers widen them
// first.
int Sign(std::int64_t difference) { return (difference > 0) - (difference < 0); }

StoreBundleItemTypes TypeOf(const StoreBundleItem& item) {
  using enum StoreBundleItemTypes;
  // The order matters: with neither definition it is a draw, and a StatBuff is a Buff before its
  // type is looked at.
  if (!item.ResourceDefinition) return item.MonsterDefinition ? Monster : DrawPack;
  if (item.ResourceDefinition->behaviour == ResourceClasses::StatBuff) return Buff;
  return item.ResourceDefinition->type == Resources::Gold ? Gold : Resource;
}

/// Costs without a currency are no costs.
std::vector<ResourceAmount> PairCosts(const std::vector<Resources>& currencies,
                                      const std::vector<std::int32_t>& costs) {
  std::vector<ResourceAmount> pairs;
  // Stops at the shorter list, so a currency without a cost is left out too.
  for (std::size_t i = 0; i < costs.size() && i < currencies.size(); ++i) {
    pairs.emplace_back(currencies[i], costs[i]);
  }
  return pairs;
}

/// Quantities that don't fit the contents say nothing about any of them.
std::vector<StoreBundleItem> PairContent(const std::vector<std::int32_t>& content,
                                         const std::vector<std::int32_t>& quantity) {
  std::vector<StoreBundleItem> items;
  for (std::size_t i = 0; i < content.size(); ++i) {
    // The contents stay in any case: 3 of them with 2 quantities give 3 items with quantity 0.
    items.emplace_back(content[i], quantity.size() == content.size() ? quantity[i] : 0);
  }
  return items;
}

}  // namespace

StoreBundleItem::StoreBundleItem(std::int32_t contentId, std::int32_t quantity)
    : ResourceDefinition(GameDefinitions::Resources[Resources(contentId)]), Quantity(quantity) {
  // An id that names a resource is never looked up as a monster.
  if (!ResourceDefinition) MonsterDefinition = GameDefinitions::Monsters[Monsters(contentId)];
  // Has to come last, as TypeOf reads both definitions.
  ItemType = TypeOf(*this);
}

StoreBundlePremiumTier::StoreBundlePremiumTier(const Server::StoreBundlePremiumTier& record,
                                               const Server::StoreBundleDefinition& parent)
    : Definition(record),
      ParentBundleId(parent.storeBundleId),
      ParentSourceEventId(parent.sourceEventId) {
  Refresh(record);
}

void StoreBundlePremiumTier::Refresh(const Server::StoreBundlePremiumTier& record) {
  // Replaces the record's part only; the parent's ids, which the equality needs, stay as they are.
  static_cast<Definition&>(*this) = Definition(record);
  // Reads the content and quantity just assigned, so it must follow the assignment.
  Content = PairContent(content, quantity);
}

std::int32_t StoreBundlePremiumTier::GetCost() const {
  // The discount needs both the flag and a type; either one alone leaves the full cost.
  return discountActive && discountType != DiscountTypes::NoDiscount ? discountCost : resourceCost;
}

bool StoreBundlePremiumTier::CanAfford() const {
  // Without a player nothing is affordable.
  return PlayerState::me && PlayerState::me->GetResourceCurrentAmount(resource) >= GetCost();
}

int StoreBundlePremiumTier::Compare(const StoreBundlePremiumTier& a,
                                    const StoreBundlePremiumTier& b) {
  // Added for every currency but gold. A ticket tier of 1 draw gets 1001 and a gold tier of 10
  // draws gets 10, so the tickets come first; this holds as long as draws stay below 1000.
  constexpr std::int64_t kTicketsFirst = 1000;
  auto key = [](const StoreBundlePremiumTier& tier) {
    return tier.drawQuantity + (tier.resource == Resources::Gold ? 0 : kTicketsFirst);
  };
  return Sign(key(b) - key(a));
}

bool StoreBundlePremiumTier::operator==(const StoreBundlePremiumTier& other) const {
  // Compares identity only, so a tier stays equal to itself when its cost or contents change.
  return tierId == other.tierId && ParentBundleId == other.ParentBundleId &&
         ParentSourceEventId == other.ParentSourceEventId;
}

StoreBundleDefinition::StoreBundleDefinition(const Server::StoreBundleDefinition& record)
    : Definition(record) {
  Refresh(record);
}

void StoreBundleDefinition::Refresh(const Server::StoreBundleDefinition& record) {
  // Both values are saved before the assignment below overwrites them, and put back if the new
  // record leaves them empty.
  const Resources equivalentBefore = inventoryEquivalent;
  const auto restrictionsBefore = std::move(resourceRestrictionTypes);
  static_cast<Definition&>(*this) = Definition(record);
  if (inventoryEquivalent == Resources()) inventoryEquivalent = equivalentBefore;
  if (resourceRestrictionTypes.empty()) resourceRestrictionTypes = restrictionsBefore;

  ResourceCost = PairCosts(resource, resourceCost);
  DiscountCost = PairCosts(resource, discountCost);
  Content = PairContent(content, quantity);
  // Refresh runs many times on the same object, and the loop below only appends.
  Loot.clear();
  for (const Server::StoreBundleLoot& line : loot) {
    // Lines without a resource amount are skipped, so Loot can be shorter than the raw list.
    if (!line.loot || !line.loot->resourceAmount) continue;
    Loot.emplace_back(*line.loot->resourceAmount, line.loot->lootImportance);
  }
  RefreshTiers();
}

void StoreBundleDefinition::RefreshTiers() {
  // Tiers missing from the new record are dropped with the old list, and the new one follows the
  // record's order.
  const auto before = std::exchange(Tiers, {});
  if (!isDrawPack) return;
  for (const Server::StoreBundlePremiumTier& record : tiers) {
    const auto known = std::ranges::find_if(
        before, [&](const auto& tier) { return tier->tierId == record.tierId; });
    if (known == before.end()) {
      Tiers.push_back(New<StoreBundlePremiumTier>(record, *this));
    } else {
      // The same object goes on, so whoever holds a reference to it sees the new values.
      Tiers.push_back(*known);
      Tiers.back()->Refresh(record);
      // Called after Refresh, so that anything it sets off finds the tier up to date.
      Tiers.back()->NetworkUpdateReceived();
    }
  }
}

bool StoreBundleDefinition::IsRedirect() const {
  return storeBundleSubType == StoreBundleItemTypes::Redirect;
}

DateTime StoreBundleDefinition::EndTime() const { return TimeUtils::FromUnixTime(endTime); }

std::int32_t StoreBundleDefinition::GetCost(Resources currency) const {
  // Searches the undiscounted costs; DiscountCost plays no part.
  const auto cost = std::ranges::find(ResourceCost, currency, &ResourceAmount::Type);
  return cost == ResourceCost.end() ? 0 : cost->Amount;
}

bool StoreBundleDefinition::IsOfType(StoreBundleItemTypes type) const {
  // The first content decides for the whole bundle, and an empty one is of no type.
  return !Content.empty() && Content.front().ItemType == type;
}

const ResourceDefinition* StoreBundleDefinition::OnlyResource() const {
  // Null for several contents as well as for a single monster or draw, so callers test it before
  // use.
  return Content.size() == 1 ? Content.front().ResourceDefinition.get() : nullptr;
}

bool StoreBundleDefinition::IsResourceBundle(Resources type) const {
  return OnlyResource() && OnlyResource()->type == type;
}

bool StoreBundleDefinition::IsResourceClassBundle(ResourceClasses type) const {
  return OnlyResource() && OnlyResource()->behaviour == type;
}

bool StoreBundleDefinition::IsPremiumDrawPackCooldown() const {
  return isPremiumDrawPack &&
         (isPremiumDrawPackCooldown || premiumEndTime < ServerTime::CurrentTimeMS());
}

float StoreBundleDefinition::SortingCost() const {
  // What is sold for money is ranked by how much it gives, everything else by what it costs: gold
  // if possible, otherwise the first currency.
  if (IsSoldForMoney()) return Content.empty() ? 0 : float(Content.front().Quantity);
  const std::int32_t gold = GetCost(Resources::Gold);
  if (gold > 0) return float(gold);
  return ResourceCost.empty() ? 0 : float(ResourceCost.front().Amount);
}

int StoreBundleDefinition::Compare(const StoreBundleDefinition& a, const StoreBundleDefinition& b) {
  // The lower priority comes first: 1 against 3 gives -1.
  if (a.priority >= 1) return Sign(std::int64_t(a.priority) - b.priority);
  const Ref<ResourceDefinition> itemOfA = GameDefinitions::Resources[a.inventoryEquivalent];
  const Ref<ResourceDefinition> itemOfB = GameDefinitions::Resources[b.inventoryEquivalent];
  if (!itemOfA || !itemOfB) return -1;
  return Sign(std::int64_t(itemOfA->sortOrder) - itemOfB->sortOrder);
}

bool StoreBundleDefinition::operator==(const StoreBundleDefinition& other) const {
  // The event is part of the identity, as several can offer the same bundle id.
  return storeBundleId == other.storeBundleId && sourceEventId == other.sourceEventId;
}
