/*
 * Works out the one step that is next for a building and turns it into the flags and the name that
 * widgets show. Refresh stores the step in step_, and Begin passes on that stored step, so a
 * button does what the last refresh showed. A planned building is previewed from OnShow to OnHide,
 * and hasBegun_ tells OnHide whether its slot is still wanted.
 */
#include "city/buildings/CityBuildingReqDialog.h"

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

MEMBERS(CityBuildingReqDialog, view, CurrentUpgrade, ShowRequirements, HasStep, HasInstantStep,
        IsArkAway, StepName, Begin)

namespace {

using Step = CityBuildingReqDialog::Step;

// The order of the tests matters. An obstruction with a secondaryType is cleared even at level 0
// of 3, where another building would be built, upgraded or unlocked.
Step StepOf(const Entity& building) {
  const EntityDefinition& kind = *building.Definition();
  const bool isInTheWay = kind.placement == EntityPlacementTypes::Obstruction;
  const bool canGrow = building.Level < building.MaxLevel();
  // Some leave something better behind, whatever their level.
  if (isInTheWay && (!canGrow || kind.secondaryType != Entities::None)) return Step::Clear;
  // At its highest level a building has no step left, unless it is locked: then it can be cleared.
  if (!canGrow) return building.IsLocked() ? Step::Clear : Step::None;
  if (building.IsLocked()) return Step::Unlock;
  // Level 0 alone does not mean Build: with upgrades already there the step is Upgrade.
  return building.Level == 0 && !building.HasUpgrades() ? Step::Build : Step::Upgrade;
}

std::string NameOf(Step step) {
  // Indexed by the value of Step, so both must keep the same order: Unlock is 3 and finds
  // BUTTON_UNLOCK.
  static constexpr Strings kNames[] = {Strings::NONE, Strings::BUTTON_BUILD,
                                       Strings::BUTTON_UPGRADE, Strings::BUTTON_UNLOCK,
                                       Strings::BUTTON_CLEAR};
  return StringTable::GetString(kNames[std::size_t(step)]);
}

}  // namespace

void CityBuildingReqDialog::OnShow(const GuiPageParameters& parameters) {
  BuildingPage::OnShow(parameters);
  hasBegun_ = false;
  const Ref<Entity> building = Building;
  if (building && building->IsFake) preview_.Show(building->Type, building->Location);
}

void CityBuildingReqDialog::OnHide(const GuiPageParameters& parameters) {
  BuildingPage::OnHide(parameters);
  preview_.Hide();
  const Ref<Entity> building = Building;
  const Handle<CityTile> slot = building ? CityMapView::TileAt(building->Location) : nullptr;
  // A slot in which something stands by now, or where a step was begun, keeps its selection.
  if (slot && !slot->Building() && !hasBegun_) slot->OnSelected(false);
}

void CityBuildingReqDialog::Refresh() {
  if (!*Building) return;
  const Entity& shown = **Building;
  const Ref<EntityUpgradeDefinition> next = shown.NextStep();
  CurrentUpgrade = EntityState::Instance->CurrentUpgrade(EntityCategories::ResearchTree);
  step_ = StepOf(shown);
  StepName = NameOf(step_);
  HasStep = step_ != Step::None;
  IsArkAway = HasStep && !EntityView::IsBaseReady(shown);
  // Reads HasStep and IsArkAway as set just above, and tests that there is a next step before
  // asking for its prerequisites.
  HasInstantStep = HasStep && !IsArkAway && next && !shown.IsLocked() && !shown.HasUpgrades() &&
                   !shown.Definition()->preventInstant &&
                   EntityState::PrerequisitesMet(next, false, true);
  ShowRequirements = HasStep || shown.Definition()->placement == EntityPlacementTypes::Attackable;
}

void CityBuildingReqDialog::Begin(bool instant) {
  // Comes before the calls to the view, so that OnHide finds it set even if one of them closes the
  // page.
  hasBegun_ = true;
  if (step_ == Step::Build) view->OnBuildingCreatePressed(instant);
  if (step_ == Step::Upgrade || step_ == Step::Unlock) view->OnBuildingUpgradePressed(instant);
  if (step_ == Step::Clear) view->OnBuildingDestroyPressed(instant);
}
