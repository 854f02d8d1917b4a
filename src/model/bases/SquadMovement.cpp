/*
 * Turns the server's squad movements into objects for the map and for the warnings of attacks, and
 * works out where a moving squad is and what calling it home costs. Both constructors fill their
 * times and places through the same helper. Positions are not stored but computed from start, end
 * and the server's clock at each call.
 */
#include "model/bases/SquadMovement.h"

#include <cmath>

#include "core/TimeUtils.h"
#include "core/math/VectorExtensions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Terrains.h"
#include "net/ServerTime.h"
#include "protocol/Squads.h"

using TimeUtils::FromUnixTime;
using VectorExtensions::ToVector;

namespace {

/// Without a task, it has been over since 1970.
template <class Movement>
void SetWay(Movement& movement, const OptionalRecord<Server::Task>& task) {
  movement.StartTime = FromUnixTime(task ? task->startTime : 0);
  movement.EndTime = FromUnixTime(task ? task->endTime : 0);
  if (!task) return;
  // A place that the task leaves out keeps the default of its field.
  if (task->startLocation) movement.StartLocation = ToVector(*task->startLocation);
  if (task->endLocation) movement.EndLocation = ToVector(*task->endLocation);
}

// A kind of 0 in the record leaves None in place, while the level is taken as it is.
IncomingAttack::Place PlaceOf(const OptionalRecord<Server::SquadMovementTile>& tile) {
  IncomingAttack::Place place{Terrains::None, Entities::None};
  if (!tile) return place;
  if (tile->mapLocationTerrainType != Terrains()) place.terrain = tile->mapLocationTerrainType;
  if (tile->mapLocationEntityType != Entities()) place.entityType = tile->mapLocationEntityType;
  place.entityLevel = tile->mapLocationEntityLevel;
  return place;
}

}  // namespace

SquadMovement::SquadMovement(const Server::SquadMovement& movement)
    : PlayerId(movement.playerId),
      AllianceId(movement.allianceId),
      DefenderId(movement.defenderId),
      ID(movement.id.value_or("")),
      TaskType(movement.task ? movement.task->type : Tasks()) {
  SetWay(*this, movement.task);
}

Vector2 SquadMovement::GetLiveLocation(Vector2 start, Vector2 end, DateTime startTime,
                                       DateTime endTime) {
  const double elapsed = (ServerTime::CurrentTime() - startTime).TotalMilliseconds();
  // At least one millisecond, so a movement that starts and ends at once doesn't divide by zero.
  const double duration = std::max(1.0, (endTime - startTime).TotalMilliseconds());
  // For a march of 10 seconds, 4 seconds after the start the share is 0.4; before the start it is
  // held at 0, after the end at 1.
  return Vector2::Lerp(start, end, std::clamp(float(elapsed / duration), 0.0f, 1.0f));
}

Vector2 SquadMovement::GetLiveLocation(const Server::FloatCoord& start, const Server::Coord& end,
                                       std::int64_t startTime, std::int64_t endTime) {
  return GetLiveLocation(ToVector(start), ToVector(end), FromUnixTime(startTime),
                         FromUnixTime(endTime));
}

IncomingAttack::IncomingAttack(const Server::SquadMovement& attack)
    : AttackerId(attack.playerId),
      ID(attack.id.value_or("")),
      Revealed(attack.revealed),
      FakeCommander(attack.revealed ? attack.commander : Commanders()),
      defender(PlaceOf(attack.defendingTile)),
      attacker(PlaceOf(attack.attackingTile)) {
  SetWay(*this, attack.task);
}

int SquadMovement::QuickReturnMultiplier(TimeSpan left) {
  using enum GlobalSettings;
  const double seconds = left.TotalSeconds();
  if (seconds <= GameDefinitions::GlobalSettingAsInt(QuickReturnFreeTimeSeconds)) return 0;
  // A step of 0 would divide by zero below.
  const int step = std::max(1, GameDefinitions::GlobalSettingAsInt(QuickReturnTimeStepSeconds));
  // Each step that has begun counts in full: with steps of 60 seconds, 90 seconds left give 1.5
  // and so 2.
  return ToInt(std::ceil(float(seconds / step)));
}
