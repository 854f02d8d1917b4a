// A tile of the world map is selected, by the player or for him.
#include "engine/language/Format.h"
#include "engine/language/NumberText.h"
#include "engine/platform/Clock.h"
#include "engine/values/EnumInfo.h"
#include "engine/world/Bounds.h"
#include "enums/Entities.h"
#include "enums/FTUECommandTypes.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/player/PlayerState.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/GuideObjects.h"
#include "tutorial/map/MapTargets.h"
#include "views/quests/QuestNavigation.h"

namespace {

// Runs the tutorial commands that select or deselect a tile of the world map. The cell comes from
// the player's MapTargets by the command's index, from MapTargets::Attackable, or from a search by
// QuestNavigation. ActivateMapTile and SimulateMapTilePress wait for the map, then for the tile,
// and select it through SelectUntilTheEnd, which also queues the removal for clean-up. Waits for
// map and tile end in an exception after kTimeoutDelay, while SelectMapTile waits for its answer
// without a limit.
bool MapIsOpen() { return MapView::Instance && MapView::Instance->ActiveAndEnabled(); }

// The tiles that the server's tutorial is about.

std::runtime_error InvalidTarget(const GuidedProcess& step) {
  return std::runtime_error(Format("Invalid map target: {0}/{1}.", step.instruction.mapTargetIndex,
                                   PlayerState::me->MapTargets.size()));
}

IntVector2 TargetOf(const GuidedProcess& step) {
  const std::vector<Vector2>& targets = PlayerState::me->MapTargets;
  const int index = step.instruction.mapTargetIndex;
  // The index counts from zero: with three targets 0 to 2 pass, while -1 and 3 throw. The message
  // for 3 then reads 3/3.
  if (index < 0 || index >= std::ssize(targets)) throw InvalidTarget(step);
  return IntVector2::FromVector2(targets[std::size_t(index)]);
}

Task WaitForMap(GuidedProcess& step) {
  const auto isOver = step.processor.Timer(GuidedProcess::kTimeoutDelay);
  co_await Until([&] { return MapIsOpen() || isOver(); });
  // Asks for the map again and not for the timer, so a map that opens just as the time runs out
  // still counts.
  if (!MapIsOpen()) throw std::runtime_error("MapView not initialised.");
}

Task WaitForTile(GuidedProcess& step, IntVector2 cell, const char* missing) {
  const auto isOver = step.processor.Timer(GuidedProcess::kTimeoutDelay);
  // Uses the map without looking whether it is there, so WaitForMap must have come first.
  const auto isShown = [cell] { return bool(MapView::Instance->tiles->At(cell)); };
  co_await Until([&] { return isShown() || isOver(); });
  if (isShown()) co_return;
  throw std::runtime_error(Format("{0} ({1:F1}, {2:F1}).", missing, cell.x, cell.y));
}

void SelectUntilTheEnd(GuidedProcess& step, IntVector2 cell) {
  // The map may be closed by the time of the clean-up, so the callback asks for it then and keeps
  // no pointer to it.
  step.processor.OnCleanUp += {kNoOwner, [] {
                                 if (MapIsOpen()) MapView::Instance->selection->RemoveSelection();
                               }};
  MapView::Instance->selection->SelectTile(cell.x, cell.y);
}

// The player does it.

/// The ground of a cell.
TouchableArea::Place Over(IntVector2 cell) {
  // Worked out at each call, as the camera may move between two of them; a closed map gives no
  // area.
  return {kNoOwner, [cell]() -> std::optional<Rect> {
            if (!MapIsOpen()) return {};
            const Camera& camera = *MapView::Instance->mapCamera->Camera;
            std::vector<Vector3> corners;
            // Half a cell to each side of the middle: cell (4, 7) has its corners at 3.5 and 4.5
            // across and at 6.5 and 7.5 along.
            for (const Vector2 way :
                 {Vector2{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}}) {
              const Vector2 corner = Vector2(cell) + way;
              corners.push_back(
                  camera.WorldToScreen(Grid::GridReferenceToPosition(corner.x, corner.y)));
            }
            // On the screen the cell may be slanted, so the upright box around all four corners is
            // taken. It can reach a little beyond the cell.
            const Bounds seen = Bounds::Around(corners);
            return Rect::Between(seen.min.XY(), seen.max.XY());
          }};
}

/// "2,-1": so far from the tile the camera stops.
IntVector2 ParseOffsetValue(const GuidedProcess& step) {
  const std::vector<std::string> parts = step.Names();
  // Anything but two parts means no offset. A part that is no number counts as 0, so "x,3" moves
  // by (0, 3).
  if (parts.size() != 2) return {};
  return {Parse<int>(parts[0]).value_or(0), Parse<int>(parts[1]).value_or(0)};
}

/// Also while the player can't move the camera.
Task GlideTo(IntVector2 cell) {
  const Handle<MapCamera> camera = MapView::Instance->mapCamera;
  // A camera without a known place starts from the default position.
  const Vector3 start = camera->movement.Place().value_or(Vector3());
  const Vector3 end = Grid::GridReferenceToPosition(cell.x, cell.y);
  const Curve way = Curve::EaseInOut({0, 0}, {1, 1});
  // The curve runs from 0 to 1, both in time and in the share of the way: at 0.5 the camera is
  // halfway, slower near both ends.
  for (float passed = 0; passed < way.Duration(); passed += Clock::DeltaTime()) {
    camera->SnapTo(Vector3::Lerp(start, end, way.At(passed)));
    co_await NextFrame();
  }
  // The loop stops before it has shown the full way, perhaps at 0.98, so this last step puts the
  // camera exactly on the end.
  camera->SnapTo(end);
}

Task ActivateMapTile(GuidedProcess& step) {
  step.processor.AddStepContent(ToText(step.instruction.mapTargetIndex));
  // Read before the waits, so that a wrong index fails at once.
  const IntVector2 target = TargetOf(step);
  co_await WaitForMap(step);
  // The offset moves only the camera. For target (10, 5) and "2,-1" it stops at (12, 4), while
  // touch and selection stay with (10, 5).
  co_await GlideTo(target + ParseOffsetValue(step));
  co_await WaitForTile(step, target, "Tile does not exist at");
  co_await step.WaitForTouch(Over(target));
  SelectUntilTheEnd(step, target);
  co_await step.Pause();
}

// The tutorial does it.

/// A negative index is the first one that the player must still take.
Task SimulateMapTilePress(GuidedProcess& step) {
  step.processor.AddStepContent(ToText(step.instruction.mapTargetIndex));
  std::optional<IntVector2> target;
  if (step.instruction.mapTargetIndex >= 0) target = TargetOf(step);
  co_await WaitForMap(step);
  const auto isOver = step.processor.Timer(GuidedProcess::kTimeoutDelay);
  // A target from the index ends this wait at its first check. Otherwise Attackable is asked again
  // at each check, as its answer may come later.
  co_await Until([&] {
    const auto attackable = target ? std::nullopt : MapTargets::Attackable();
    if (attackable) target = attackable->first;
    return target || isOver();
  });
  if (!target) throw InvalidTarget(step);
  co_await WaitForTile(step, *target, "Terrain missing");
  SelectUntilTheEnd(step, *target);
  co_await step.Pause();
}

Task DeactivateMapTile(GuidedProcess&) {
  if (!MapIsOpen()) throw std::runtime_error("Map not activated");
  // A removal that SelectUntilTheEnd has queued stays queued, so the selection may be removed once
  // more at clean-up.
  MapView::Instance->selection->RemoveSelection();
  co_return;
}

/// The nearest with the command's building at its level, or land of that level. For a quest the
/// server knows more of them.
Task SelectMapTile(GuidedProcess& step) {
  // Here mapTargetIndex is the level wanted, not a place in MapTargets as in TargetOf.
  const auto& [building, level, quest] = std::tuple(
      step.instruction.entityType, step.instruction.mapTargetIndex, step.instruction.questType);
  const auto fits = [=](const Tile& tile) {
    // Land is meant only where the command names neither building nor quest. Level 3 then fits a
    // tile without a building whose LandLevel is 3; with a quest, BuildingLevel is compared even
    // without a building.
    const bool isLand = building == Entities::None && quest == Quests();
    return tile.BuildingType == building &&
           (isLand ? tile.LandLevel() : tile.BuildingLevel) == level;
  };
  // Empty means no answer yet, which a plain bool couldn't tell from "nothing found".
  std::optional<bool> found;
  const Callback<void(bool)> answered{&step, [&found](bool any) { found = any; }};
  if (quest == Quests()) {
    QuestNavigation::SelectMapTile({kNoOwner, fits}, answered);
  } else {
    QuestNavigation::SelectMapTileForQuest({kNoOwner, fits}, quest, answered);
  }
  co_await Until([&] { return found.has_value(); });
  if (!*found)
    throw std::runtime_error(Format("Tile: {0}, lvl: {1} not found", EnumName(building), level));
  co_await step.Pause();
}

const GuidedSteps kSteps{{FTUECommandTypes::ActivateMapTile, ActivateMapTile},
                         {FTUECommandTypes::SimulateMapTilePress, SimulateMapTilePress},
                         {FTUECommandTypes::DeactivateMapTile, DeactivateMapTile},
                         {FTUECommandTypes::SelectMapTile, SelectMapTile}};

}  // namespace
