/*
 * Decides whether a menu button is there for a building, and which parameters its page gets. The
 * choice goes from the special case to the general one: cards, then a dock's ark, then the
 * building itself.
 */
#include "city/buildings/BuildingErrand.h"

#include <algorithm>

#include "city/buildings/BuildingPageParameters.h"
#include "city/buildings/BuildingView.h"
#include "enums/CardTypes.h"
#include "enums/Entities.h"
#include "model/bases/BaseState.h"
#include "model/squads/SquadConstructionPageParameters.h"
#include "model/squads/UnitTransfer.h"

MEMBERS(BuildingErrand, buildings, cards)

void BuildingErrand::ShowFor(const Entity* building) {
  Object().SetActive(building && building->Level > 0 &&
                     std::ranges::count(buildings, building->Type) > 0);
}

GuiPageParameters BuildingErrand::PageParameters() const {
  // Set cards win before any building is looked up.
  if (cards != CardTypes{}) return SquadConstructionPageParameters{.CardType = cards};
  const Handle<BuildingView> view = Object().GetInParents<BuildingView>();
  const Ref<Entity> building = view ? view->Item() : nullptr;
  if (building && building->Type == Entities::Dock) {
    const Ref<Base> ark = BaseState::Instance->GetBaseFromEntity(building->ID);
    if (ark && ark->CanTransferSquads()) return UnitTransferMenuParameters{ark};
  }
  // Also reached by a dock without an ark that can transfer squads, and with a null building when
  // no view is found.
  return BuildingParameters{building};
}
