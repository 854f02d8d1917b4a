#include "city/buildings/panels/MonsterResearchBuildingView.h"

#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "model/entities/EntityState.h"

MEMBERS(MonsterResearchBuildingView, Locked, IsResearching, Upgrade)

void MonsterResearchBuildingView::OnEnable() {
  AdditionalBuildingInfoView::OnEnable();
  Listen(EntityState::EntitiesUpdated, &MonsterResearchBuildingView::Refresh);
}

void MonsterResearchBuildingView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  const EntityState& state = *EntityState::Instance;
  const Ref<Entity>& lab = state.EntitiesByType[Entities::MonsterResearchLab];
  Locked = !lab || lab->IsLocked();
  Upgrade = state.GetUpgradeInProgress(EntityCategories::ResearchTree);
  IsResearching = bool(*Upgrade);
}
