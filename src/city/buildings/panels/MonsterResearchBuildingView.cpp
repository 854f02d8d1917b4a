/*
 * Takes the research state from the whole city: an update of the entities reruns Refresh, which
 * asks EntityState and not the view's own building.
 */
#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "model/entities/EntityState.h"

namespace {

/// Over the building where monsters are studied: what is being researched, anywhere in the city.
class MonsterResearchBuildingView : public AdditionalBuildingInfoView {
 public:
  Bindable<bool> Locked, IsResearching;
  Bindable<Ref<EntityUpgrade>> Upgrade;

  void Refresh() override;

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(MonsterResearchBuildingView, Locked, IsResearching, Upgrade)

void MonsterResearchBuildingView::OnEnable() {
  AdditionalBuildingInfoView::OnEnable();
  Listen(EntityState::EntitiesUpdated, &MonsterResearchBuildingView::Refresh);
}

void MonsterResearchBuildingView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  const EntityState& state = *EntityState::Instance;
  const Ref<Entity>& lab = state.EntitiesByType[Entities::MonsterResearchLab];
  // Without a lab among the entities the view counts as locked, the same as with a locked one.
  Locked = !lab || lab->IsLocked();
  Upgrade = state.GetUpgradeInProgress(EntityCategories::ResearchTree);
  // Read back from Upgrade, so that flag and upgrade can't disagree.
  IsResearching = bool(*Upgrade);
}
