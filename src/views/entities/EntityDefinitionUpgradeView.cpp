/*
 * Fills a table with an entity's levels and marks the one it has. SetEntity stores that level and
 * hands over the items, ProcessView gives the level to each row, and once the list has finished
 * refreshing, the marked row is selected for scrolling.
 */
#include "views/entities/EntityDefinitionUpgradeView.h"

#include "ui/scrolling/ScrollRectSelection.h"

MEMBERS(EntityDefinitionUpgradeView, Level, Effects, AccumulatedEffects, WillUnlock,
        EntityUpgradeLevel, IsCurrent)
MEMBERS(EntityDefinitionUpgradeListView, IncludeLevelZero, SetEntity)

void EntityDefinitionUpgradeView::Refresh() {
  ItemView::Refresh();
  // An empty item leaves the former values in place.
  if (!Item()) return;
  const EntityUpgradeDefinition& level = *Item();
  Level = level.level;
  Effects = level.Effects;
  AccumulatedEffects = level.AccumulatedEffects();
  WillUnlock = level.WillUnlock;
  IsCurrent = Level == EntityUpgradeLevel;
}

void EntityDefinitionUpgradeView::SetEntityLevel(int level) {
  EntityUpgradeLevel = level;
  // Compared here as well as in Refresh, so the mark is right whichever of the two levels arrives
  // last.
  IsCurrent = Level == EntityUpgradeLevel;
}

void EntityDefinitionUpgradeListView::OnEnable() {
  DynamicListView::OnEnable();
  Listen(FinishedRefreshHandlers, &EntityDefinitionUpgradeListView::ShowPresentLevel);
}

void EntityDefinitionUpgradeListView::SetEntity(const Ref<Entity>& entity) {
  // Has to precede SetItems, since ProcessView reads it for the rows. Without an entity the
  // general levels are shown, with 0 as the present one.
  level_ = entity ? entity->Level : 0;
  SetItems(entity ? entity->UpgradeDefinitions() : Entity::Levels());
}

bool EntityDefinitionUpgradeListView::IncludeItem(const Ref<EntityUpgradeDefinition>& level) {
  return IncludeLevelZero || level->level > 0;
}

void EntityDefinitionUpgradeListView::ProcessView(EntityDefinitionUpgradeView& view, int) {
  view.SetEntityLevel(level_);
}

void EntityDefinitionUpgradeListView::ShowPresentLevel() {
  const Handle<ScrollRectSelection> selection = Object().Get<ScrollRectSelection>();
  const Handle<EntityDefinitionUpgradeView> present =
      FindView([](const EntityDefinitionUpgradeView& view) { return *view.IsCurrent; });
  // Either may be missing: the scroll component is optional, and no row is current when level 0 is
  // present but left out.
  if (selection && present) selection->Select(present->Object());
}
