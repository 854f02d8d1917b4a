/*
 * Counts store bundles for notification badges. A StoreNotification recounts on creation and
 * whenever the store's bundles change: Refresh clears the counts, GetCount adds to them, and
 * Matches, which the subclasses define, picks the bundles. A group adds up the counts of other
 * notifications instead. The afford notification goes another way: it keeps its own list from
 * server updates and counts the bundles in it that the player can pay for.
 */
#include "views/store/StoreNotification.h"

#include <algorithm>

#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Members.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundleState.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Store.h"

MEMBERS(StoreNotification, notificationType, invert, IncludeDiscounted, IncludePromoted, Refresh)
MEMBERS(StoreBundleItemTypeNotification, itemTypes)
MEMBERS(ResourceClassNotification, resources)
MEMBERS(ResourceTypeNotification, resources)
MEMBERS(AnyOtherItemTypeNotification)
MEMBERS(ItemStoreTabNotification, tab)
MEMBERS(StoreNotificationGroup, notifications)
MEMBERS(StoreBundleItemTypeAffordNotification, notificationType, storeBundleTypesToCheckCanAfford,
        resourcesToMonitor)

namespace {

template <class T>
bool Has(const std::vector<T>& values, T value) {
  return std::ranges::count(values, value) > 0;
}

// Notifications without a badge still keep their counts, which a group can add up.
void Show(NotificationBadges badge, int count) {
  if (badge != NotificationBadges::None) NotificationState::SetUnseenNotifications(badge, count);
}

}  // namespace

void StoreNotification::OnCreate() {
  StoreBundleState::_onUpdateStoreBundles += {this, &StoreNotification::Refresh};
  Refresh();
}

void StoreNotification::Refresh() {
  // GetCount only adds, so both start from 0 each time. Without a StoreBundleState they stay
  // there, and the badge is set to 0.
  NotificationDiscountedCount = NotificationPromotedCount = 0;
  if (StoreBundleState::Instance) GetCount();
  NotificationTotalCount = NotificationDiscountedCount + NotificationPromotedCount;
  Show(notificationType, NotificationTotalCount);
}

void StoreNotification::GetCount() {
  auto count = [this](const StoreBundleState::Bundles& bundles) {
    // With invert set, the bundles that do not match are counted: of 5 bundles with 2 matches, 3.
    return int(std::ranges::count_if(
        bundles, [this](const auto& entry) { return Matches(*entry.value) != invert; }));
  };
  const StoreBundleState& store = *StoreBundleState::Instance;
  if (IncludeDiscounted) NotificationDiscountedCount += count(store.DiscountedBundles);
  if (IncludePromoted) NotificationPromotedCount += count(store.PromotedBundles);
}

// The first line of the content stands for the whole bundle, here and in
// GetStoreBundleResourceDefinition. An empty bundle yields the default type here and null there,
// so callers of the latter must check.
StoreBundleItemTypes StoreNotification::GetStoreBundleItemType(
    const StoreBundleDefinition& bundle) {
  return bundle.Content.empty() ? StoreBundleItemTypes() : bundle.Content.front().ItemType;
}

const ResourceDefinition* StoreNotification::GetStoreBundleResourceDefinition(
    const StoreBundleDefinition& bundle) {
  return bundle.Content.empty() ? nullptr : bundle.Content.front().ResourceDefinition.get();
}

bool StoreBundleItemTypeNotification::Matches(const StoreBundleDefinition& bundle) const {
  return Has(itemTypes, GetStoreBundleItemType(bundle));
}

bool ResourceClassNotification::Matches(const StoreBundleDefinition& bundle) const {
  const ResourceDefinition* resource = GetStoreBundleResourceDefinition(bundle);
  return resource && Has(resources, resource->behaviour);
}

bool ResourceTypeNotification::Matches(const StoreBundleDefinition& bundle) const {
  const ResourceDefinition* resource = GetStoreBundleResourceDefinition(bundle);
  return resource && Has(resources, resource->type);
}

// Counts what is left over: draw packs and the classes below are out, while a bundle whose first
// line has no resource definition is in.
bool AnyOtherItemTypeNotification::Matches(const StoreBundleDefinition& bundle) const {
  using enum ResourceClasses;
  static const std::vector kElsewhere{
      SpeedUp, ProductionSpeedUp, ProductionSpeedUpPercent, LootPack, Renewable, StatBuff, VipXp,
      VipTime};
  if (GetStoreBundleItemType(bundle) == StoreBundleItemTypes::DrawPack) return false;
  const ResourceDefinition* resource = GetStoreBundleResourceDefinition(bundle);
  return !resource || !Has(kElsewhere, resource->behaviour);
}

bool ItemStoreTabNotification::Matches(const StoreBundleDefinition& bundle) const {
  return ItemStorePageParameters::IsListedIn(tab, bundle);
}

/// They may not have heard of the change yet.
void StoreNotificationGroup::GetCount() {
  for (const Handle<StoreNotification>& one : notifications) {
    if (!one) continue;
    // Refreshing a member also sets its own badge. Its invert is already applied in the counts
    // taken over here, and the group's own filters play no part.
    one->Refresh();
    if (one->IncludeDiscounted) NotificationDiscountedCount += one->NotificationDiscountedCount;
    if (one->IncludePromoted) NotificationPromotedCount += one->NotificationPromotedCount;
  }
}

// The base OnCreate is not called, so this one does not listen to StoreBundleState and counts
// nothing until an event arrives.
void StoreBundleItemTypeAffordNotification::OnCreate() {
  GameServer4X::_onUpdateStoreBundles +=
      {this, &StoreBundleItemTypeAffordNotification::OnStoreBundlesUpdated};
  PlayerState::_onUpdatePlayerResourcesWithTypes +=
      {this, &StoreBundleItemTypeAffordNotification::OnResourcesUpdated};
  SessionEvents::_onShutdown += {this, [this] {
                                   // The recount over the emptied list brings the badge back to 0.
                                   bundles_.clear();
                                   CheckCanAfford();
                                 }};
}

void StoreBundleItemTypeAffordNotification::OnStoreBundlesUpdated(
    const Server::UpdateStoreBundles& update) {
  for (const Server::StoreBundleDefinition& record : update.storeBundlesUpdated) {
    const auto bundle = New<StoreBundleDefinition>(record);
    // The known entry goes before the type is tested, so an update replaces it rather than
    // doubling it, and a bundle whose new type is not watched drops out.
    std::erase_if(bundles_, [&](const auto& known) { return *known == *bundle; });
    if (Has(storeBundleTypesToCheckCanAfford, bundle->storeBundleSubType)) {
      bundles_.push_back(bundle);
    }
  }
  // Removals come last: an id that is both updated and removed in one message ends up removed.
  std::erase_if(bundles_, [&](const auto& known) {
    return Has(update.storeBundlesRemoved, known->storeBundleId);
  });
  CheckCanAfford();
}

void StoreBundleItemTypeAffordNotification::OnResourcesUpdated(
    const std::vector<Resources>& types) {
  const bool matters =
      std::ranges::any_of(types, [this](Resources type) { return Has(resourcesToMonitor, type); });
  // Changes to resources that are not monitored cause no recount, so resourcesToMonitor has to
  // cover the currencies of the watched bundles.
  if (matters && !bundles_.empty()) CheckCanAfford();
}

void StoreBundleItemTypeAffordNotification::CheckCanAfford() {
  // Only the first cost counts, for a single purchase. Bundles without a resource cost are left
  // out, and the emptiness test must precede front().
  NotificationTotalCount = int(std::ranges::count_if(bundles_, [](const auto& bundle) {
    return !bundle->ResourceCost.empty() &&
           SpendGate::CanAfford({&bundle->ResourceCost.front(), 1});
  }));
  Show(notificationType, NotificationTotalCount);
}
