/*
 * Keeps the slots of the city in step with the player's entities, and leads the player to the slot
 * that needs him. Entities arrive at the start and through the events of EntityState: PopulateCity
 * picks those of the city, puts the most deeply covered first and gives each to its CityTile. Then
 * it switches slots on or off, so the building placed last has the last word on what it covers.
 * The tiles must be collected before anything looks for one, and a selection waits until the first
 * population is done. Other rooms reach the same searches through the functions left in CityFacts.
 */
#include "city/ground/CityMapView.h"

#include <algorithm>

#include "city/buildings/BuildingView.h"
#include "city/ground/CityCamera.h"
#include "core/StartTimes.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/language/StableSort.h"
#include "engine/math/Vector3.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/FTUETypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/CityFacts.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "net/SessionEvents.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "views/context/ContextUIManager.h"

MEMBERS(CityMapView, cityTileHighlightAsset, onInitialPopulation)

namespace {

using Locations = std::vector<CityTiles>;
using Placement = EntityPlacementTypes;

// Keeps the order of the tiles, so who asks through CityFacts gets the order that the search has
// chosen.
Locations LocationsOf(const CityMapView::Tiles& tiles) {
  Locations locations;
  for (const Handle<CityTile>& tile : tiles) locations.push_back(tile->location);
  return locations;
}

/// The slot that a building of every new city stands on, and those that it keeps shut.
const Locations& PlacesOf(Entities type) {
  // The result is a reference, so the empty answer has to outlive the call.
  static const Locations kNone;
  const Ref<EntityPreExistingDefinition> definition = GameDefinitions::EntityPreExisting[type];
  return definition ? definition->cityLocation : kNone;
}

/// The same of whatever may stand on that slot.
Locations PlacesFrom(CityTiles location) {
  // Starts with the slot itself, like the list of a definition, so AddCovered can treat both
  // alike. With the lists {A, B} and {A, C}, slot A gives A, B, C. A place may come twice;
  // AddCovered skips it then.
  Locations all{location};
  for (const auto& [type, definition] : GameDefinitions::EntityPreExisting) {
    const Locations& places = definition->cityLocation;
    // The first place is where the thing stands, the others are what it covers. An empty list has
    // no front to compare.
    if (!places.empty() && places.front() == location) {
      all.insert(all.end(), places.begin() + 1, places.end());
    }
  }
  return all;
}

bool Contains(const Locations& locations, CityTiles location) {
  return std::ranges::count(locations, location) > 0;
}

/// With all that the slots below it would keep shut in turn.
void AddCovered(const Locations& places, Locations& covered) {
  for (const CityTiles place : places) {
    // A place is noted before its own list is followed, so data that leads back to itself comes to
    // an end. From {A, B}, where B may hold something with {B, C}, this collects A, B, C.
    if (Contains(covered, place)) continue;
    covered.push_back(place);
    // The first place is not followed: that would add what other things on the same slot would
    // cover, though they don't stand there.
    if (place != places.front()) AddCovered(PlacesFrom(place), covered);
  }
}

/// The player could remove it now, but for its price.
bool CanBeRemoved(const Entity& obstacle) {
  // At the highest level there is no next step whose conditions could be asked for, so those of
  // the demolition count.
  const Ref<EntityUpgradeDefinition> step =
      obstacle.IsAtMaxLevel() ? obstacle.DemolishDefinition() : obstacle.NextLevelDefinition();
  return EntityState::PrerequisitesMet(step, true, true);
}

/// It was demolished or cleared away.
bool IsGone(const Entity& building) {
  // Level 0 alone doesn't tell: with upgrades it is still about to stand, and what can't be
  // deleted stays in its slot at any level.
  return building.Level == 0 && !building.HasUpgrades() && building.Definition()->canDelete;
}

bool IsTutorialEnforced() {
  const Ref<Player>& me = PlayerState::me;
  const auto tutorial = me ? FTUETutorialDefinition::GetTutorial(me->FTUEPhase) : nullptr;
  return tutorial && tutorial->enforced;
}

}  // namespace

// Its life.

void CityMapView::OnCreate() {
  MonoSingleton::OnCreate();
  // Switched-off slots have to be in this list too, since Show finds them here to switch them on
  // again. The list isn't changed later, and its order decides which slot a search finds first.
  tiles_ = Object().GetAllInChildren<CityTile>();
  SessionEvents::_onShutdown += {this, &CityMapView::OnShutdown};
}

void CityMapView::OnStart() {
  // PopulateCity touches only slots that its list names or covers. The others keep what they get
  // here: an empty plot, or nothing to see.
  ResetAllTiles();
  PopulateCity(EntityState::Instance->Entities);
  // Lets go the selections that wait in SelectWhenReady. The facts come next, so whoever hears
  // onInitialPopulation can already ask them.
  isPopulated_ = true;
  FillInFacts();
  onInitialPopulation();
  SelectCityTile({}, true);
  // Both events go the same way, since Place sees from the entity itself whether its slot is to be
  // filled or emptied.
  EntityState::EntitiesUpdated += {this, &CityMapView::PopulateCity};
  EntityState::EntitiesDestroyed += {this, &CityMapView::PopulateCity};
  const Ref<Player>& me = PlayerState::me;
  MetricsCollector::GameplayStarted(me && me->HasCompletedTutorial(FTUETypes::Intro));
  StartTask(TellOnceSeen());
}

Task CityMapView::TellOnceSeen() {
  // The buildings have only been placed so far. The stage is reached when the frame that shows
  // them has ended.
  co_await EndOfFrame();
  StartTimes::Reached(StartTimes::Stage::CityShown);
}

void CityMapView::OnEnable() {
  ContextUIManager::Instance->Handlers += {this, &CityMapView::OnContext};
  StartTask(LeaveOutCoveredSigns());
}

void CityMapView::OnDisable() {
  const auto& context = ContextUIManager::Instance;
  if (!context) return;
  context->ClearSelection();  // its menu would stay over other pages
  // Only after the selection is cleared, so a change that this reports still reaches OnContext,
  // which takes back the highlight and the camera.
  context->Handlers -= {this, &CityMapView::OnContext};
}

/// Whenever the camera has come to rest; and now and then, since signs and interface change by
/// themselves. What lies below a dialog stays as it was: it is there when the dialog closes.
Task CityMapView::LeaveOutCoveredSigns() {
  constexpr double kBetweenLooks = 0.5;
  Vector3 before;
  // Each call also stores the position for the next one, so it takes two calls that see the same
  // place to say yes. For a camera at 5, 7, 7 the answers are no, no, yes. Without a camera, or
  // below a dialog, the stored position stays as it was.
  const auto rests = [&] {
    const Handle<CityCamera> camera = CityCamera::Current();
    if (!camera || DialogSystem::CurrentlyOpenPage() != GuiPageIdentifier::None) return false;
    const Vector3 now = camera->GetTransform().Position();
    return std::exchange(before, now) == now;
  };
  for (;;) {
    co_await Until(rests);
    // The camera is used unchecked because rests says yes only when there is one.
    BuildingSigns::LeaveOutCovered(tiles_, *CityCamera::Current());
    const double next = Clock::Time() + kBetweenLooks;
    // Ends early when the camera moves or a dialog opens. Otherwise a look at 10.0 is followed by
    // the next one after 10.5.
    co_await Until([&] { return !rests() || Clock::Time() > next; });
    co_await NextFrame();  // in this one the camera stands where it was last seen
  }
}

void CityMapView::OnShutdown() {
  // What is remembered of one session must not steer the next: who was led where, what covers
  // what, and what stands in the slots.
  firstCityVisit_ = true;
  wasSubjugatedOnShow_ = false;
  knownToWait_.clear();
  parentMap_.clear();
  ResetAllTiles();
}

void CityMapView::FillInFacts() {
  CityFacts::SelectTile = {this, &CityMapView::SelectFor};
  CityFacts::FreeTiles = {
      this, [this](Placement placement) { return LocationsOf(FindFreeTiles(placement)); }};
  CityFacts::OccupiedTiles = {
      this, [this](Placement placement) { return LocationsOf(FindOccupiedTiles(placement)); }};
  CityFacts::TilesOf = {this, [this](Entities type) { return LocationsOf(GetInstances(type)); }};
  CityFacts::IsLocked = {this, [this](CityTiles location) {
                           const Handle<CityTile> tile = FindTile(location);
                           // A slot that the scene doesn't have counts as not locked, and below as
                           // not in view.
                           return tile && tile->IsLocked();
                         }};
  CityFacts::IsInView = {this, [this](CityTiles location) {
                           const Handle<CityTile> tile = FindTile(location);
                           const Handle<CityCamera> camera = CityCamera::Current();
                           return tile && camera &&
                                  camera->movement.IsAt(tile->GetTransform().Position());
                         }};
}

// What the player has.

void CityMapView::PopulateCity(const EntityState::List& entities) {
  EntityState::List buildings;
  for (const Ref<Entity>& entity : entities) {
    // An entity without a location has no slot to go to; the default value stands for that.
    if (entity->Category() != EntityCategories::City || entity->Location == CityTiles{}) continue;
    // Planned ones change only their own slot. They take no part in the order below and neither
    // hide nor show others.
    if (entity->IsFake) {
      ShowPlanned(entity);
    } else {
      buildings.push_back(entity);
    }
  }
  // Has to come before the sorting, which reads the parents through GetDepth.
  LearnParents(buildings);
  // What keeps others shut comes last, since it decides whether they show.
  StableSort(buildings, [this](const Ref<Entity>& a, const Ref<Entity>& b) {
    // If A covers B and B covers C, their depths are 0, 1 and 2, and they are placed as C, B, A.
    // Placing B shows its slot, and A then hides it again; the other way round B would stay in
    // sight below A.
    return GetDepth(a->Location) > GetDepth(b->Location);
  });
  for (const Ref<Entity>& building : buildings) Place(building);
}

/// What the client has made up stands there only until the server has answered.
void CityMapView::ShowPlanned(const Ref<Entity>& planned) {
  const Handle<CityTile> tile = FindTile(planned->Location);
  if (!tile) return;
  if (planned->NetworkBusy) {
    tile->SetBuilding(planned, CityTile::State::Building);
  } else if (tile->Building() == planned) {
    tile->Clear();
  }
}

void CityMapView::LearnParents(const EntityState::List& buildings) {
  for (const Ref<Entity>& child : buildings) {
    const auto parent = std::ranges::find_if(
        buildings, [&](const Ref<Entity>& one) { return child->IsDependencyOf(*one); });
    // Parents from earlier calls are kept, since a list of updates may name a child without what
    // covers it.
    if (parent != buildings.end()) parentMap_[child->Location] = (*parent)->Location;
  }
}

int CityMapView::GetDepth(CityTiles location) const {
  const int most = int(parentMap_.size());  // where the data leads back to itself
  int depth = 0;
  // With C below B and B below A the map has two entries, and C gets depth 2. If A also led back
  // to C, there would be three entries and the count would stop at 3 instead of running on.
  for (auto parent = parentMap_.find(location); parent != parentMap_.end() && depth < most;
       parent = parentMap_.find(parent->second)) {
    ++depth;
  }
  return depth;
}

void CityMapView::Place(const Ref<Entity>& building) {
  const Handle<CityTile> tile = FindTile(building->Location);
  if (!tile) {
    return VNOutput::LogError("Could not find tile for building at " +
                              EnumName(building->Location));
  }
  const bool isGone = IsGone(*building);
  if (isGone) {
    Remove(*tile);
  } else {
    tile->SetBuilding(building);
  }
  // Needed both ways: what stands hides the slots that it covers, what is gone gives them back.
  ShowCovered(*building, isGone);
}

void CityMapView::Remove(CityTile& tile) {
  // Held on to here because the tile forgets it in Clear, and its definition is needed afterwards.
  const Ref<Entity> former = tile.Building();
  // The same removal may be reported again. An empty slot then closes no pages that the player has
  // opened since.
  if (!former) return;
  tile.Clear();
  // They may speak of it. A nest goes by a battle, whose report is open.
  if (!former->Definition()->IsMonsterNest()) DialogSystem::CloseAllPages();
}

/// Where something took several slots, either its own shows or the others do.
void CityMapView::ShowCovered(const Entity& building, bool isGone) const {
  const Locations& places = PlacesOf(building.Type);
  // For the places {A, B, C}: while it stands, A shows and B and C are hidden; once it is gone, A
  // is hidden and B and C show. With a single place there is nothing to give way to, so A stays
  // and shows its empty plot.
  const bool uncovers = isGone && places.size() > 1;
  Show(building.Location, !uncovers);
  Locations others;
  if (uncovers) {
    // Only its own places open, not those further down: whatever stands on them may still keep
    // these shut.
    others.assign(places.begin() + 1, places.end());
  } else {
    // Hiding goes all the way down, since a slot below a hidden one must not show through.
    AddCovered(places, others);
    // Its own, or that of another one of its kind.
    if (!places.empty()) std::erase(others, places.front());
  }
  for (const CityTiles place : others) Show(place, uncovers);
}

void CityMapView::Show(CityTiles location, bool visible) const {
  if (const Handle<CityTile> tile = FindTile(location)) tile->Object().SetActive(visible);
}

void CityMapView::ResetAllTiles() {
  for (const Handle<CityTile>& tile : tiles_) {
    tile->Clear();
    // A slot without a plot would have nothing to show. Placing a building there switches it on.
    tile->Object().SetActive(tile->CanHaveEmptyPlot());
  }
}

// Finding slots.

Handle<CityTile> CityMapView::FindTile(CityTiles location) const {
  const auto found = std::ranges::find(tiles_, location, [](const auto& t) { return t->location; });
  return found == tiles_.end() ? Handle<CityTile>() : *found;
}

CityMapView::Tiles CityMapView::GetInstances(Entities type) const {
  return Those([type](const CityTile& tile) { return tile.IsType(type); });
}

CityMapView::Tiles CityMapView::FindFreeTiles(EntityPlacementTypes placement) const {
  Locations obstructed;
  for (const Ref<Entity>& entity : EntityState::Instance->Entities) {
    const Placement own = entity->Definition()->placement;
    if (own == Placement::Obstruction || own == Placement::Attackable) {
      // All obstacles add to one list. One with the places {A, B} rules out both A and B, though B
      // has no building and would otherwise pass as free.
      AddCovered(PlacesOf(entity->Type), obstructed);
    }
  }
  return Those([&](const CityTile& tile) {
    return tile.placement == placement && !tile.Building() && !Contains(obstructed, tile.location);
  });
}

/// From the slot to the first one that it covers, and on from there.
bool CityMapView::LeadsTo(const CityTile& from, EntityPlacementTypes placement) const {
  Locations visited;
  Handle<CityTile> tile = FindTile(from.location);
  // The visited slots end the search where the data runs in a circle.
  while (tile && !Contains(visited, tile->location)) {
    if (tile->placement == placement) return true;
    visited.push_back(tile->location);
    const Ref<Entity> building = tile->Building();
    // What really stands there decides what comes next. On an empty slot it is whatever could
    // stand there.
    const Locations places = building ? PlacesOf(building->Type) : PlacesFrom(tile->location);
    // The first place is the slot itself, so with fewer than two nothing lies below it.
    if (places.size() < 2) return false;
    tile = FindTile(places[1]);
  }
  return false;
}

CityMapView::Tiles CityMapView::FindOccupiedTiles(EntityPlacementTypes wanted) const {
  Tiles all;
  // Four groups, best first: obstructions that are open, attackable ones that are open, then both
  // kinds again among those still shut. A locked one counts as open if its removal is already
  // allowed.
  for (const bool isOpen : {true, false}) {
    for (const Placement kind : {Placement::Obstruction, Placement::Attackable}) {
      Tiles some = Those([&](const CityTile& tile) {
        const Ref<Entity> building = tile.Building();
        return building && building->Definition()->placement == kind &&
               (!tile.IsLocked() || CanBeRemoved(*building)) == isOpen && LeadsTo(tile, wanted);
      });
      // Sorted within its group only, so the order of the groups holds.
      StableSort(some, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
      all.insert(all.end(), some.begin(), some.end());
    }
  }
  return all;
}

// What the player looks at.

void CityMapView::SelectTile(const Handle<CityTile>& tile) {
  // Reset at once, so only the first call of a session counts. That one selects nothing by itself,
  // only a slot that was named.
  const bool isFirst = std::exchange(firstCityVisit_, false);
  SelectCityTile(tile, !isFirst);
  if (isFirst) CityFacts::OnFirstCityVisit();
}

void CityMapView::SelectCityTile(Handle<CityTile> tile, bool tryAutoSelectTile) {
  bool viewOnly = false;
  // A named slot keeps viewOnly false and gets its menu. Only a slot chosen here may be just
  // looked at.
  if (!tile && tryAutoSelectTile) tile = AutoSelectTileIfAble(viewOnly);
  if (tile) StartTask(SelectWhenReady(tile, viewOnly));
}

Handle<CityTile> CityMapView::AutoSelectTileIfAble(bool& viewOnly) {
  if (IsTutorialEnforced()) return {};
  const auto waits = std::ranges::find_if(tiles_, [this](const Handle<CityTile>& tile) {
    const Ref<Entity> building = tile->Building();
    return building && !std::ranges::count(knownToWait_, building->ID) &&
           BuildingView::GetUnlockType(*building) != BuildingView::UnlockType::None;
  });
  viewOnly = waits != tiles_.end();
  if (viewOnly) {
    // Each one is shown once in a session. If A and B wait, the first call leads to A, the second
    // to B, and the third goes on to the check below.
    knownToWait_.push_back((*waits)->Building()->ID);
    return *waits;
  }
  const bool isSubjugated = PlayerState::me && PlayerState::me->IsSubjugated();
  // Stored also when the answer is no, so a later subjugation counts as new. From no to yes leads
  // to the camp; from yes to yes doesn't.
  const bool wasSubjugated = std::exchange(wasSubjugatedOnShow_, isSubjugated);
  return isSubjugated && !wasSubjugated ? FindTile(CityTiles::SubjugationCamp) : nullptr;
}

Task CityMapView::SelectWhenReady(Handle<CityTile> tile, bool viewOnly) {
  co_await Until([this] { return CityCamera::Current() && isPopulated_; });
  // The tile may have gone during the wait. No finger has touched it, so the check of the tap is
  // left out.
  if (tile) tile->OnSelected(true, viewOnly, {}, true);
}

bool CityMapView::SelectFor(CityTiles location, Entities build) {
  if (!ActiveAndEnabled() || !CityCamera::Current()) return false;
  if (const Handle<CityTile> tile = FindTile(location)) tile->OnSelected(true, false, build, true);
  // Says only that the city could be asked. An unknown slot changes nothing and still gives true.
  return true;
}

void CityMapView::OnContext(ContextChange change, const Handle<SceneObject>& object) {
  if (change != ContextChange::Enable && change != ContextChange::Disable) return;
  const bool isSelected = change == ContextChange::Enable;
  // What is selected may be no slot at all. Then there is none to highlight, but the notifications
  // still change on all tiles.
  const Handle<CityTile> own = object ? object->Get<CityTile>() : nullptr;
  for (const Handle<CityTile>& tile : tiles_) {
    tile->Signs.ShowNotification(!isSelected, !isSelected && tile == own);
  }
  Highlight(isSelected ? own : nullptr);
  // Unless another one takes its place, whose menu is open by now.
  if (isSelected || !own || ContextUIManager::Instance->SelectionActive()) return;
  own->SetCameraPosition(false);
  OverlaySystem::HidePage(GuiPageIdentifier::s_overlay_city_context_menu);
}

/// On the ground below what stands there.
void CityMapView::Highlight(const Handle<CityTile>& tile) {
  // Cloned at the first need and moved from slot to slot after that. Without the template there is
  // never one, and the next line ends it.
  if (!highlight_ && tile && cityTileHighlightAsset) {
    highlight_ = SceneObject::Clone(*cityTileHighlightAsset, tile->GetTransform());
  }
  if (!highlight_) return;
  highlight_->SetActive(bool(tile));
  if (!tile) return;
  Transform& place = highlight_->GetTransform();
  // Keeps its local values, so it lies in the new slot just as it did in the last.
  place.SetParent(tile->GetTransform(), Transform::Keep::Local);
  place.SetAsFirst();
  // The width alone decides and both axes get the same factor, so it keeps its shape: a slot 300
  // wide and a highlight of 100 give 3.
  const float scale = RectTransform::Of(*tile).Size().x / place.AsRect()->Size().x;
  place.SetLocalScale({scale, scale, 1});
}
