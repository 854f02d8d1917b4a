/*
 * Publishes one upgrade for a category, preferring the one that EntityState names for it, and
 * looks again whenever entities are updated or destroyed.
 */
#include "views/entities/CurrentUpgradeView.h"

#include "engine/objects/Members.h"
#include "model/entities/EntityState.h"

MEMBERS(CurrentUpgradeView, category, CurrentUpgrade, onQueueEmpty, Refresh)

namespace {

/// Of those that take no place in the queue.
Ref<EntityUpgrade> FirstBesideQueue(EntityCategories category) {
  for (const Ref<Entity>& entity : EntityState::Instance->Entities) {
    // The first match in list order decides, whatever its CurrentUpgrade gives; later entities
    // aren't asked.
    if (entity->Category() == category && entity->HasUpgrades()) return entity->CurrentUpgrade();
  }
  return {};
}

}  // namespace

void CurrentUpgradeView::OnEnable() {
  Listen(EntityState::EntitiesUpdated, &CurrentUpgradeView::Refresh);
  Listen(EntityState::EntitiesDestroyed, &CurrentUpgradeView::Refresh);
  // The events tell only of later changes, so the first value is fetched here.
  Refresh();
}

void CurrentUpgradeView::Refresh() {
  const Ref<EntityUpgrade> queued = EntityState::Instance->CurrentUpgrade(category);
  CurrentUpgrade = queued ? queued : FirstBesideQueue(category);
  // The star takes the Ref out of the Bindable, so the test is for an upgrade.
  if (!*CurrentUpgrade) onQueueEmpty();
}
