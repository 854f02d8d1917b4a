#include "city/buildings/CityBuildingReqDialog.h"

#include <algorithm>

#include "city/buildings/BuildingPageParameters.h"
#include "city/buildings/BuildingView.h"
#include "city/ground/CityMapView.h"
#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/Strings.h"
#include "model/entities/EntityState.h"
#include "texts/StringTable.h"

MEMBERS(CityBuildingReqDialog, building, Entity, CurrentUpgrade, ShowRequirements, HasStep,
        HasInstantStep, StepName, Begin)

namespace {

using Step = CityBuildingReqDialog::Step;

/// It stands in the way, and leaves something better behind.
bool IsCleared(const EntityDefinition& kind) {
  return kind.placement == EntityPlacementTypes::Obstruction &&
         kind.secondaryType != Entities::None;
}

Step StepOf(const Entity& building) {
  const bool canGrow = building.Level < building.MaxLevel();
  if (IsCleared(*building.Definition()) || (building.IsLocked() && !canGrow)) return Step::Clear;
  if (!canGrow) return Step::None;
  if (building.IsLocked()) return Step::Unlock;
  return building.Level == 0 && !building.HasUpgrades() ? Step::Build : Step::Upgrade;
}

std::string NameOf(Step step) {
  static constexpr Strings kNames[] = {Strings::NONE, Strings::BUTTON_BUILD,
                                       Strings::BUTTON_UPGRADE, Strings::BUTTON_UNLOCK,
                                       Strings::BUTTON_CLEAR};
  return StringTable::GetString(kNames[std::size_t(step)]);
}

}  // namespace

void CityBuildingReqDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<BuildingParameters>();
  if (!shown || !shown->Building) return;
  hasBegun_ = false;
  Entity = EntityState::Instance->Newest(shown->Building);
  EntityState::EntitiesUpdated -= {this, &CityBuildingReqDialog::OnEntityStateUpdated};
  EntityState::EntitiesUpdated += {this, &CityBuildingReqDialog::OnEntityStateUpdated};
  refreshing_.Stop();
  refreshing_ = StartTask(RefreshRepeatedly());
  if (shown->Building->IsFake) preview_.Show(shown->Building->Type, shown->Building->Location);
}

void CityBuildingReqDialog::OnHide(const GuiPageParameters& /*parameters*/) {
  EntityState::EntitiesUpdated -= {this, &CityBuildingReqDialog::OnEntityStateUpdated};
  refreshing_.Stop();
  preview_.Hide();
  const Handle<CityTile> slot = CityMapView::TileAt((*Entity)->Location);
  if (slot && !slot->Building() && !hasBegun_) slot->OnSelected(false);
}

/// What the player has changes, and with it what is met.
Task CityBuildingReqDialog::RefreshRepeatedly() {
  for (;;) {
    Refresh();
    co_await Seconds(0.5);
  }
}

void CityBuildingReqDialog::OnEntityStateUpdated(const std::vector<Ref<::Entity>>& entities) {
  const auto same = std::ranges::find_if(
      entities, [this](const Ref<::Entity>& one) { return one->IsSameEntity(**Entity); });
  if (same == entities.end()) return;
  Entity = *same;
  Refresh();
}

void CityBuildingReqDialog::Refresh() {
  const ::Entity& shown = **Entity;
  const Ref<EntityUpgradeDefinition> next = shown.NextStep();
  CurrentUpgrade = EntityState::Instance->CurrentUpgrade(EntityCategories::ResearchTree);
  step_ = StepOf(shown);
  StepName = NameOf(step_);
  HasStep = step_ != Step::None;
  HasInstantStep =
      HasStep && next && !shown.IsLocked() && EntityState::PrerequisitesMet(next, false, true);
  ShowRequirements = HasStep || shown.Definition()->placement == EntityPlacementTypes::Attackable;
}

void CityBuildingReqDialog::Begin(bool instant) {
  hasBegun_ = true;
  if (step_ == Step::Build) building->OnBuildingCreatePressed(instant);
  if (step_ == Step::Upgrade || step_ == Step::Unlock) building->OnBuildingUpgradePressed(instant);
  if (step_ == Step::Clear) building->OnBuildingDestroyPressed(instant);
}
