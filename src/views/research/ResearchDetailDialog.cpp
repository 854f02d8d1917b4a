/*
 * Keeps the bindings of one research node's detail page in step with EntityState. OnShow picks the
 * node, an update of the entities may swap it for its newer entry, and both end in Refresh, which
 * derives the flags from Entity.
 */
#include "views/research/ResearchDetailDialog.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/EntityCategories.h"
#include "ui/pages/GuiPage.h"

MEMBERS(ResearchDetailDialog, Entity, CurrentUpgrade, MaxedOut, ShowResearchQueue)

void ResearchDetailDialog::OnEnable() {
  ListenWhileOpen(EntityState::EntitiesUpdated, &ResearchDetailDialog::OnEntityStateUpdated);
}

void ResearchDetailDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* shown = parameters.As<ResearchDetailParameters>()) {
    const Entities type = shown->entity ? shown->entity->Type : shown->entityType;
    // The entry that EntityState holds goes before the one passed in; with neither, a new Entity
    // is made so that the page has a node to read.
    const Ref<::Entity> known = EntityState::Instance->EntitiesByType[type];
    Entity = known ? known : shown->entity ? shown->entity : New<::Entity>(type, 0);
  }
  Refresh();
}

void ResearchDetailDialog::Refresh() {
  const Ref<::Entity> entity = Entity;
  if (!entity) return;
  const Ref<EntityUpgrade> running =
      EntityState::Instance->CurrentUpgrade(EntityCategories::ResearchTree);
  CurrentUpgrade = running;
  MaxedOut = entity->Level >= entity->MaxLevel();
  const Ref<EntityUpgradeDefinition> next = entity->NextLevelDefinition();
  const bool isRunning = running && running->Parent() == entity;
  // A next level with duration 0 needs no place in the queue, so the running research of another
  // node is left out for it; with duration 60 it is shown.
  const bool takesTime = !next || isRunning || next->duration != 0;
  ShowResearchQueue = !MaxedOut && running && takesTime;
}

void ResearchDetailDialog::OnEntityStateUpdated(const EntityState::List& entities) {
  const Ref<::Entity> entity = Entity;
  if (!entity) return;
  const auto same = std::ranges::find_if(
      entities, [&](const Ref<::Entity>& one) { return one->IsSameEntity(*entity); });
  if (same != entities.end()) Entity = *same;
  Refresh();
}
