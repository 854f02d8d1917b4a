// A building of the player's city is selected, by himself or for him.
#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityMapView.h"
#include "core/scenes/TransformUtils.h"
#include "enums/Entities.h"
#include "enums/FTUECommandTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/pages/OverlaySystem.h"
#include "views/context/ContextUIManager.h"

namespace {

// Runs the tutorial commands that select, deselect or show a tile of the city. A step finds its
// tile through TileOf or TileOfBuilding, which both throw by way of Valid when there is none. It
// then acts on the tile at once or, in TouchTile, first waits for the player. Activate leaves the
// deselection to the processor's OnCleanUp, and kSteps ties the command types to the steps.
CityTile& Valid(const Handle<CityTile>& tile) {
  return tile ? *tile : throw std::runtime_error("City tile is not valid");
}
CityTile& TileOf(const GuidedProcess& step) {
  return Valid(CityMapView::TileAt(step.instruction.cityTileType));
}
CityTile& TileOfBuilding(const GuidedProcess& step) {
  const auto tiles = CityMapView::Instance
                         ? CityMapView::Instance->GetInstances(step.instruction.entityType)
                         : CityMapView::Tiles();
  // Of several buildings of one type the first in the list is taken. An empty list becomes a null
  // handle, so that Valid throws and front() isn't called on nothing.
  return Valid(tiles.empty() ? nullptr : tiles.front());
}

void Select(CityTile& tile, bool selected, bool viewOnly = false) {
  tile.OnSelected(selected, viewOnly, Entities::None, true);
}

/// Until the end of the phase.
Task Activate(GuidedProcess& step, CityTile& tile) {
  step.processor.AddStepContent(tile.Name());
  // Queued before the selection, so that its end is arranged once the tile is selected. A tile
  // that is inactive by then is left as it is.
  step.processor.OnCleanUp += {&tile, [&tile] {
                                 if (tile.ActiveAndEnabled()) Select(tile, false);
                               }};
  Select(tile, true);
  co_await step.Pause();
}
Task ActivateCityTile(GuidedProcess& step) { return Activate(step, TileOf(step)); }
Task ActivateCityBuilding(GuidedProcess& step) { return Activate(step, TileOfBuilding(step)); }

Task DeactivateCityTile(GuidedProcess& step) {
  // The context menu goes first, then the selection it belongs to; DeactivateCityBuilding leaves
  // the menu alone.
  OverlaySystem::HidePage(GuiPageIdentifier::s_overlay_city_context_menu);
  Select(TileOf(step), false);
  co_await step.Pause();
}
Task DeactivateCityBuilding(GuidedProcess& step) {
  Select(TileOfBuilding(step), false);
  co_await step.Pause();
}

Task ViewCityTile(GuidedProcess& step) {
  CityTile& tile = TileOf(step);
  step.processor.AddStepContent(tile.Name());
  // With viewOnly set, and without the clean-up that Activate queues.
  Select(tile, true, true);
  co_await step.Pause();
}

// The player does it.

/// Its ground, with what stands there.
TouchableArea::Place Over(const CityTile& tile) {
  // The area is worked out anew at each call, so it follows the tile while the camera moves. An
  // inactive tile has none.
  return {&tile, [&tile]() -> std::optional<Rect> {
            if (!tile.ActiveAndEnabled()) return {};
            const Rect ground = TransformUtils::CalculateScreenRect(tile.GetTransform());
            const auto& building = tile.BuildingObject();
            const auto body = building ? building->Object().Find("body") : nullptr;
            if (!body) return ground;
            const Rect above = TransformUtils::CalculateScreenRect(body->GetTransform());
            // Only the upper edge comes from the body; the width stays that of the ground. Ground
            // from (100, 50) to (300, 150) and a body up to 260 give (100, 50) to (300, 260).
            return Rect::Between(ground.Min(), {ground.Max().x, above.Max().y});
          }};
}

/// He may also get there on his own, where he can use the pages.
Task TouchTile(GuidedProcess& step, bool selects) {
  const Handle<CityTile> tile = &TileOf(step);
  step.processor.AddStepContent(tile->Name());
  tile->SetCameraPosition(true, true);
  GuideObjects& guide = step.Guide();
  // Tells a selection by the player himself from a touch on the guide's area, so that the tile
  // isn't selected a second time below.
  bool isSelected = false;
  const auto onContext = [&](ContextChange change, const Handle<SceneObject>& object) {
    if (change != ContextChange::Enable || !tile || object != &tile->Object()) return;
    isSelected = true;
    // Counts as a touch, so that the step can go on although the player took another way to the
    // tile.
    guide.touchable->Touched();
  };
  // Added before the wait, so that no selection during it is missed. The handler writes to locals
  // of this coroutine and is valid only as long as they are.
  ContextUIManager::Instance->Handlers += {&step, onContext};
  co_await step.WaitForTouch(Over(*tile));
  if (selects && !isSelected) Select(*tile, true);
  co_await step.Pause();
}
Task PressCityTile(GuidedProcess& step) { return TouchTile(step, true); }
/// Only the tutorial goes on.
Task PressCityTileFake(GuidedProcess& step) { return TouchTile(step, false); }

const GuidedSteps kSteps{{FTUECommandTypes::ActivateCityTile, ActivateCityTile},
                         {FTUECommandTypes::ActivateCityBuilding, ActivateCityBuilding},
                         {FTUECommandTypes::DeactivateCityTile, DeactivateCityTile},
                         {FTUECommandTypes::DeactivateCityBuilding, DeactivateCityBuilding},
                         {FTUECommandTypes::ViewCityTile, ViewCityTile},
                         {FTUECommandTypes::PressCityTile, PressCityTile},
                         {FTUECommandTypes::PressCityTileFake, PressCityTileFake}};

}  // namespace
