/*
 * Shows what is in one slot: plot, building, construction site, the wait for the server, and the
 * signs above. SetBuilding is the way in: it exchanges the building's object if its looks have
 * changed, then Show compares the former state with the new one to open or finish a site. Clear
 * takes everything back to the empty plot. The signs hang on what stands there, so they are taken
 * off before it goes and put back afterwards. OnSelected turns a tap, or a call that leads the
 * player here, into an alert, a camera move or the context menu.
 */
#include "city/ground/CityTile.h"

#include "assets/BundleRegistry.h"
#include "city/alerts/BuildingAlert.h"
#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityCamera.h"
#include "city/ground/CityMapView.h"
#include "city/ground/CityMarkers.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/platform/Log.h"
#include "engine/widgets/Button.h"
#include "enums/Entities.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/Entity.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/UIElementIdentifier.h"
#include "views/context/ContextUIManager.h"

MEMBERS(CityTile, location, placement, UIElementId, emptyPlotAsset, constructionAsset,
        serverWaitingAsset, placeEffectAsset, Signs, Select)
MEMBERS(CityBuildingUIRootNode)
MEMBERS(CityBuildingCameraRootNode)
MEMBERS(CityBuildingSelectionCameraNode)

using State = CityTile::State;

namespace {

// The level is the one that the looks were made for, which may be lower than that of the building.
struct Looks {
  Handle<SceneObject> asset;
  int level = 0;
};

/// Those of the highest level that has its own and isn't above the building's.
Looks LooksOf(const Entity& building) {
  // A building of level 7 with looks for 0 and 5 tries 7 and 6 in vain and takes 5. Such misses
  // are normal, so they are not reported.
  for (int level = building.Level; level >= 0; --level) {
    const auto found = BundleRegistry::LoadComponentAndCache<BuildingTileValidator>(
        BuildingTileValidator::CalculateCRC(building.Type, level),
        BundleRegistry::Errors::Suppressed);
    if (found) return {found->Object(), level};
  }
  // Stands in for a type without any looks. If even this is missing, the asset is null and
  // PlaceBuilding reports it.
  const auto plain = BuildingTileValidator::GetDefault();
  return {plain ? Handle<SceneObject>(plain->Object()) : nullptr, 0};
}

/// What can be cleared away from the start lies on its plot, which can be seen around it.
bool LiesOnPlot(const Entity& building) {
  const EntityDefinition& kind = *building.Definition();
  return kind.placement == EntityPlacementTypes::Obstruction && !kind.startLocked;
}

}  // namespace

// What is there.

Ref<Entity> CityTile::Building() const { return building_ ? building_->Building.Value() : nullptr; }

State CityTile::GetBuildingState(const Entity& building) {
  const Ref<EntityUpgrade> upgrade = building.CurrentUpgrade();
  if (!upgrade) return building.IsLocked() ? State::Locked : State::Idle;
  // The level of an upgrade is the one it leads to: 0 takes the building away, 1 builds it,
  // anything higher improves it. A running upgrade goes before a lock.
  if (upgrade->Level == 0) return State::Removing;
  return upgrade->Level == 1 ? State::Building : State::Upgrading;
}

bool CityTile::ConstructionInProgress() const {
  return state_ == State::Building || state_ == State::Upgrading || state_ == State::Removing;
}

bool CityTile::CanHaveEmptyPlot() const {
  return placement == EntityPlacementTypes::Inner || placement == EntityPlacementTypes::Outer;
}

bool CityTile::IsType(Entities type) const {
  // Once something stands here only its own type counts, so the types for empty slots match none
  // but empty ones.
  if (const Ref<Entity> building = Building()) return building->Type == type;
  return (placement == EntityPlacementTypes::Inner && type == Entities::EmptyInner) ||
         (placement == EntityPlacementTypes::Outer && type == Entities::EmptyOuter);
}

bool CityTile::CanDelete() const {
  const Ref<Entity> building = Building();
  return !building || building->Definition()->canDelete;
}

int CityTile::CompareTo(const CityTile& other) const {
  const auto remains = [](const CityTile& tile) -> std::optional<Entities> {
    const Ref<Entity> building = tile.Building();
    const Ref<EntityDefinition> definition = building ? building->Definition() : nullptr;
    // No value for anything but an obstruction, so the secondary type matters only between two of
    // them. In all other cases the names decide.
    if (!definition || definition->placement != EntityPlacementTypes::Obstruction) return {};
    return definition->secondaryType;
  };
  const auto own = remains(*this), others = remains(other);
  if (own && others && *own != *others) return *own == Entities::None ? -1 : 1;
  return Name().compare(other.Name());
}

// What it shows.

void CityTile::OnCreate() {
  // Without a plot the handle stays null, and EnableEmptyPlot does nothing from then on.
  if (!CanHaveEmptyPlot() || !emptyPlotAsset) return;
  const auto prepare = [this](SceneObject& plot) {
    plot.Add<UIElementIdentifier>().id = Format(UIElementId, location);
    plot.Add<Button>().onClick += {this, &CityTile::Select};
  };
  emptyPlot_ = SceneObject::Clone(*emptyPlotAsset, GetTransform(), prepare);
}

void CityTile::EnableEmptyPlot(bool enable) {
  if (emptyPlot_) emptyPlot_->SetActive(enable);
}

void CityTile::SetBuilding(const Ref<Entity>& building, State asked) {
  const auto set = [&] {
    // Read first, because PlaceBuilding may destroy the object that holds the former building. An
    // empty slot counts as level 0.
    const int levelBefore = Building() ? Building()->Level : 0;
    PlaceBuilding(*building);
    if (!building_) return;
    building_->Building = building;
    Show(*building, asked == State::None ? GetBuildingState(*building) : asked,
         building->Level > levelBefore);
    // A state is asked for only while the server hasn't confirmed it. The next call without one
    // takes the sign away.
    ShowWaiting(asked != State::None);
  };
  Guarded([&] { return "The building in " + Name(); }, set);
}

void CityTile::PlaceBuilding(const Entity& building) {
  const Looks looks = LooksOf(building);
  // Compares the level of the looks, not of the building: going from 5 to 6 keeps the object if
  // both use the looks of 5.
  if (building_ && building_->type == building.Type && building_->upgradeLevel == looks.level) {
    return;
  }
  // Checked before anything is removed, so a missing asset leaves the former building standing.
  if (!looks.asset) {
    return VNOutput::LogError(Format("Failed to find tile prefab for type: {0}, Level: {1}",
                                     building.Type, building.Level));
  }
  RemoveBuilding();
  const auto prepare = [&](SceneObject& copy) {
    const auto placed = copy.Get<BuildingTileValidator>();
    // The next call compares with these two values to see whether the object can stay.
    placed->type = building.Type;
    placed->upgradeLevel = looks.level;
  };
  building_ =
      SceneObject::Clone(*looks.asset, GetTransform(), prepare).Get<BuildingTileValidator>();
  EnableEmptyPlot(LiesOnPlot(building));
}

void CityTile::RemoveBuilding() {
  Signs.RemoveLevel();
  if (building_) building_->Object().Destroy();
  building_ = {};
}

void CityTile::Show(const Entity& building, State state, bool hasGrown) {
  // Has to be read before the new state is stored: only the step from work to no work finishes a
  // construction.
  const bool wasAtWork = ConstructionInProgress();
  state_ = state;
  if (state == State::Locked) {
    Signs.AddLock();
  } else {
    Signs.RemoveLock();
  }
  // A removal gets no site; the building stays in sight until it is gone.
  if (state == State::Building || state == State::Upgrading) ShowSite(building);
  if (wasAtWork && !ConstructionInProgress()) FinishConstruction(hasGrown);
  Signs.AddLevel();
  Signs.Refresh();
}

/// Something new takes the building's place until it stands.
void CityTile::ShowSite(const Entity& building) {
  // Updates come in while the work goes on, and they all keep the first site.
  if (site_) return;
  const Ref<EntityUpgradeDefinition> next = building.NextLevelDefinition();
  const std::int32_t own = next ? next->constructionPrefab : 0;
  Handle<SceneObject> asset = BundleRegistry::LoadAsset<SceneObject>(own);
  // The next level may bring its own site. If it names none that can be loaded, the slot's common
  // one is used.
  if (!asset) asset = constructionAsset;
  if (!asset) {
    return VNOutput::LogError(
        Format("CityTile::AddConstructionForUpgrade - constructionAsset is null on {0}", Name()));
  }
  Signs.RemoveLevel();  // it floats over the site now
  site_ = SceneObject::Clone(*asset, GetTransform());
  // Level 0 alone doesn't make it new: what can't be deleted, in a slot without a plot, was in
  // sight before and stays so behind the site.
  const bool isNew =
      building.Level == 0 && (CanHaveEmptyPlot() || building.Definition()->canDelete);
  if (!isNew) return;
  // Only switched off, since FinishConstruction shows the same object again.
  building_->Object().SetActive(false);
  EnableEmptyPlot(true);
}

/// Also where the server has refused it, or the player has stopped it.
void CityTile::FinishConstruction(bool hasGrown) {
  Signs.RemoveLevel();
  // The level sign hangs on the site by now, so it had to go first. It returns once the building
  // can carry it.
  RemoveSite();
  building_->Object().SetActive(true);
  EnableEmptyPlot(LiesOnPlot(*Building()));
  Signs.AddLevel(hasGrown);
  if (placeEffect_) placeEffect_->Destroy();
  // After a refusal or a stop the level hasn't risen, so the site just disappears without an
  // effect.
  if (hasGrown && placeEffectAsset) {
    placeEffect_ = SceneObject::Clone(*placeEffectAsset, GetTransform());
  }
  // An open menu may still show the construction, so it is told about the change.
  if (const auto& context = ContextUIManager::Instance) context->OnUpdated(Object());
}

void CityTile::RemoveSite() {
  if (site_) site_->Destroy();
  // ShowSite keeps a site that it finds, so the handle must be empty before the next one can
  // appear.
  site_ = {};
}

void CityTile::ShowWaiting(bool waiting) {
  if (!waiting && serverWaiting_) serverWaiting_->Destroy();
  // Repeated calls keep the one sign instead of piling up copies.
  if (waiting && !serverWaiting_ && serverWaitingAsset) {
    serverWaiting_ = SceneObject::Clone(*serverWaitingAsset, GetTransform());
  }
}

void CityTile::Clear() {
  RemoveBuilding();
  RemoveSite();
  ShowWaiting(false);
  Signs.RemoveLock();
  // Otherwise the next building would seem to end the construction that was just cleared away.
  state_ = State::None;
  EnableEmptyPlot(true);
}

// What the player does.

void CityTile::OnSelected(bool selected, bool viewOnly, Entities build, bool ignoreTapValidation) {
  // A tap takes what waits there; who is led there shall see the building.
  if (selected && !ignoreTapValidation && Signs.Alert() && Signs.Alert()->Activate()) return;
  if (!ignoreTapValidation && !GestureMonitor::TapValid()) return;
  const Ref<Entity> building = Building();
  // While the server is still to answer there is nothing to choose, so only the camera moves and
  // no menu opens.
  if (viewOnly || (building && building->NetworkBusy)) return SetCameraPosition(selected, viewOnly);
  if (!selected) return ContextUIManager::Instance->OnSelected(false, Object());
  using enum GuiPageIdentifier;
  const auto shown = [this, building, wasLedHere = ignoreTapValidation] {
    // Whoever taps an empty plot has it in sight, and nothing on it to look at.
    const bool isEmpty = !building || building->IsEmptyPlot();
    // A tapped building is selected and not view-only. A tapped empty plot gives false and true,
    // so the camera isn't sent there; being led to one gives true and true.
    SetCameraPosition(!isEmpty || wasLedHere, isEmpty);
    ContextUIManager::Instance->OnSelected(true, Object());
  };
  // All slots share this page, so the menu of another one is closed before it opens for this slot.
  OverlaySystem::HidePage(s_overlay_city_context_menu);
  OverlaySystem::ShowPage(
      {s_overlay_city_context_menu, CityBuildingInfoDialogParameters{location, build}},
      {this, shown});
}

void CityTile::SetCameraPosition(bool selected, bool viewOnly) const {
  const Handle<CityCamera> camera = CityCamera::Current();
  if (!camera) return;
  const auto nodes = Object().GetAllInChildren<CityBuildingCameraRootNode>();
  // The last node wins: a site is cloned after its building, so its node is preferred while it
  // stands. Without any node the camera looks at the slot itself.
  camera->OnSelected(selected, nodes.empty() ? Object() : nodes.back()->Object(), false, viewOnly);
}
