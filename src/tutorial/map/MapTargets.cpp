/*
 * Counts the targets that the player doesn't hold yet and notes the first in the server's order.
 */
#include "tutorial/map/MapTargets.h"

#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/map/MapFacts.h"
#include "model/map/Tile.h"
#include "model/player/PlayerState.h"

/// Those that lie out of sight don't count.
std::optional<MapTargets> MapTargets::Attackable() {
  if (!PlayerState::me || !MapFacts::GetTile) return {};
  MapTargets attackable;
  // Without targets the answer is a count of 0, not none.
  bool isAnyShown = PlayerState::me->MapTargets.empty();
  for (const Vector2 target : PlayerState::me->MapTargets) {
    const IntVector2 cell = IntVector2::FromVector2(target);
    const Ref<Tile> tile = MapFacts::GetTile(cell.x, cell.y);
    if (!tile) continue;
    // One tile that isn't ready makes the whole answer unknown, as a partial count could mislead.
    if (!tile->Valid || tile->Terrain == Terrains::None) return {};
    isAnyShown = true;
    if (tile->OccupiedBy == TileStates::Mine) continue;
    ++attackable.count;
    if (!attackable.first) attackable.first = cell;
  }
  return isAnyShown ? std::optional(attackable) : std::nullopt;
}
