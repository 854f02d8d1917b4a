/*
 * Offers the buildings whose placement fits a slot of the city as pages of a list, and keeps the
 * current page, currentBuilding and the preview in the city in step. OnShow fills the list, and
 * each page change ends in OnPageChanged, which sets currentBuilding first and then the flags that
 * depend on it. Selecting hands the same planned Entity on to the page of requirements; closing in
 * another way deselects the slot.
 */
#include "city/buildings/CityBuildingListDialog.h"

#include <algorithm>

#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/CityMapView.h"
#include "definitions/GameDefinitions.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntityClasses.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/scrolling/ScrollRectSelection.h"
#include "ui/scrolling/ScrollRectSnap.h"

MEMBERS(BuildingOfferView, IsChosen, Choose)
MEMBERS(BuildingOfferListView)
MEMBERS(CityBuildingListDialog, buildings, snap, currentBuilding, HasEnough, CanSelect,
        SelectBuilding)

namespace {

// With a maxInstances of 2, one instance gives false and two give true.
bool IsEnough(const EntityDefinition& kind) {
  return int(CityMapView::Instance->GetInstances(kind.type).size()) >= kind.maxInstances;
}

/// What the player could build now, but for the costs, comes first, and of that what he has enough
/// of last.
struct Offer {
  Ref<EntityDefinition> kind;
  bool isOpen, hasEnough;

  explicit Offer(const Ref<EntityDefinition>& kind) : kind(kind), hasEnough(IsEnough(*kind)) {
    const Ref<EntityUpgradeDefinition> build = kind->Build();
    // A kind without a build step counts as not open, and the prerequisites are then not asked
    // for.
    isOpen = build && EntityState::PrerequisitesMet(build, false, true);
  }
  // Tuples compare from left to right and false sorts before true, hence the negated isOpen. So
  // (false, false, 7) comes before (false, true, 1), and that before (true, false, 0).
  auto Place() const { return std::tuple(!isOpen, hasEnough, kind->sortOrder); }
};

std::vector<Offer> OffersFor(EntityPlacementTypes placement) {
  std::vector<Offer> offers;
  for (const auto& [type, kind] : GameDefinitions::Entities) {
    const bool fits = kind->category == EntityCategories::City && kind->maxInstances > 0 &&
                      kind->placement == placement && kind->class_ != EntityClasses::None;
    if (fits) offers.emplace_back(kind);
  }
  // Offers with equal places keep the order in which they were gathered.
  std::ranges::stable_sort(offers, {}, &Offer::Place);
  return offers;
}

}  // namespace

void BuildingOfferView::Choose() { Object().GetInParents<ScrollRectSelection>()->Select(Object()); }

void CityBuildingListDialog::OnEnable() {
  Listen(snap->OnPageChanged, &CityBuildingListDialog::OnPageChanged);
  ListenWhileOpen(EntityState::EntitiesUpdated, &CityBuildingListDialog::CountBuildings);
}

void CityBuildingListDialog::OnShow(const GuiPageParameters& parameters) {
  // OnHide reads this, so a choice from an earlier showing must not linger.
  wasSelected_ = false;
  const auto* wanted = parameters.As<CityBuildingListDialogParameters>();
  // Without such parameters the slot of the last showing stays, and the list opens again at the
  // building that was current then.
  if (wanted) slot_ = wanted->Tile;
  const Ref<Entity> chosen = currentBuilding;
  PopulateList(wanted ? wanted->Selection : chosen ? chosen->Type : Entities::None);
}

void CityBuildingListDialog::PopulateList(Entities selection) {
  const Handle<CityTile> slot = CityMapView::TileAt(slot_);
  EntityState::List planned;
  // Stays 0, the first page, if the selection is not among the offers.
  int chosen = 0;
  for (const Offer& offer : slot ? OffersFor(slot->placement) : std::vector<Offer>()) {
    // The size before the push is the index that this offer is about to get.
    if (offer.kind->type == selection) chosen = int(planned.size());
    planned.push_back(New<Entity>(offer.kind->type, slot_, 0));
  }
  buildings->SetItems(planned);
  snap->SetStartingPage(chosen);
  snap->ResetPages();
  // Has to follow SetItems, as it looks the page up among the items. With an empty list page 0 is
  // out of range, and there is no current building.
  OnPageChanged(chosen);
}

void CityBuildingListDialog::OnPageChanged(int page) {
  const EntityState::List& planned = buildings->Items();
  const bool isThere = page >= 0 && page < int(planned.size());
  currentBuilding = isThere ? planned[std::size_t(page)] : nullptr;
  CountBuildings();
  for (BuildingOfferView& view : buildings->Views()) {
    view.IsChosen = view.Item() == *currentBuilding;
  }
  if (isThere) preview_.Show((*currentBuilding)->Type, slot_);
}

void CityBuildingListDialog::CountBuildings() {
  const Ref<Entity> building = currentBuilding;
  HasEnough = building && IsEnough(*building->Definition());
  // Unmet prerequisites do not matter here: such a building can still be selected, and the next
  // page shows what it lacks.
  CanSelect = building && !HasEnough;
}

void CityBuildingListDialog::SelectBuilding() {
  if (!CanSelect) return;
  // Set before the page closes, so that OnHide leaves the slot selected for the next page.
  wasSelected_ = true;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_city_building_list);
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_city_build_req, BuildingParameters{currentBuilding}},
      {.applyBackgroundProcess = false});
}

void CityBuildingListDialog::OnHide(const GuiPageParameters& /*parameters*/) {
  preview_.Hide();
  const Handle<CityTile> slot = CityMapView::TileAt(slot_);
  if (slot && !wasSelected_) slot->OnSelected(false);
}
