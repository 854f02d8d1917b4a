/*
 * Keeps a page's building current and has the subclass redraw it. OnShow takes the building from
 * the parameters and starts a timed refresh, which OnHide stops; entity updates swap in the newer
 * object in between.
 */
#include "city/activities/BuildingPage.h"

#include "city/buildings/BuildingPageParameters.h"
#include "core/CoroutineUtils.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "model/entities/EntityState.h"

MEMBERS(BuildingPage, Building)

void BuildingPage::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<BuildingParameters>();
  // Without BuildingParameters the page stays with the building it had.
  const Ref<Entity> building = shown ? shown->Building : *Building;
  Building = building ? EntityState::Instance->Newest(building) : nullptr;
  Refresh();
  // OnReset comes here too, while the loop of the last showing may still run.
  refreshing_.Stop();
  refreshing_ = StartTask(Every(SecondsBetweenRefreshes(), [this] { Refresh(); }));
}

void BuildingPage::OnEnable() {
  BaseHookRuns<BuildingPage, "OnEnable">();
  ListenWhileOpen(EntityState::EntitiesUpdated, [this](const EntityState::List& updated) {
    for (const Ref<Entity>& entity : updated) {
      // Matched by ID, because an update brings another object for the same building.
      if (!Building.Value() || Building.Value()->ID != entity->ID) continue;
      Building = entity;
      Refresh();
    }
  });
}
