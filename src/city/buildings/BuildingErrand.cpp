#include "city/buildings/BuildingErrand.h"

#include <algorithm>

#include "city/buildings/BuildingPageParameters.h"
#include "city/buildings/BuildingView.h"
#include "enums/CardTypes.h"
#include "model/squads/SquadConstructionPageParameters.h"

MEMBERS(BuildingErrand, buildings, cards)

void BuildingErrand::ShowFor(const Entity* building) {
  Object().SetActive(building && building->Level > 0 &&
                     std::ranges::count(buildings, building->Type) > 0);
}

GuiPageParameters BuildingErrand::PageParameters() const {
  if (cards != CardTypes{}) return SquadConstructionPageParameters{.CardType = cards};
  const Handle<BuildingView> view = Object().GetInParents<BuildingView>();
  return BuildingParameters{view ? view->Item() : nullptr};
}
