#include "city/buildings/BuildingErrand.h"

#include <algorithm>

#include "city/buildings/BuildingPageParameters.h"
#include "city/buildings/BuildingView.h"

MEMBERS(BuildingErrand, buildings)

void BuildingErrand::ShowFor(const Entity* building) {
  Object().SetActive(building && building->Level > 0 &&
                     std::ranges::count(buildings, building->Type) > 0);
}

GuiPageParameters BuildingErrand::PageParameters() const {
  const Handle<BuildingView> view = Object().GetInParents<BuildingView>();
  return BuildingParameters{view ? view->Item() : nullptr};
}
