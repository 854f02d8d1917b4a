/*
 * Converts the server's records of arks into local times and positions, and works out where a
 * moving ark is at the current server time.
 */
#include "model/bases/ArkMapMovement.h"

#include "core/TimeUtils.h"
#include "core/math/VectorExtensions.h"
#include "model/bases/BaseState.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"

using VectorExtensions::ToVector;

// Both locations are dereferenced unchecked, so the caller has to make sure that the record has
// them.
ArkDeploymentInfo::ArkDeploymentInfo(const Server::ArkDeploymentInfo& record)
    : ArkId(record.arkId.value_or("")),
      StartLocation(ToVector(*record.startLocation)),
      EndLocation(ToVector(*record.endLocation)),
      EndTime(record.endTime),
      State(record.state),
      IsPlayerArk(BaseState::Instance && BaseState::Instance->GetBase(ArkId)) {}

DateTime ArkDeploymentInfo::EndDateTime() const { return TimeUtils::FromUnixTime(EndTime); }

ArkMapMovement::ArkMapMovement(const Server::ArkMapMovement& record)
    : StartTime(TimeUtils::FromUnixTime(record.startTime)),
      EndTime(TimeUtils::FromUnixTime(record.endTime)),
      OwnerId(record.playerId),
      ArkId(record.arkId),
      Level(record.level),
      State(record.state),
      Clamped(record.clamped) {
  if (record.startLocation) StartLocation = ToVector(*record.startLocation);
  if (record.endLocation) EndLocation = ToVector(*record.endLocation);
}

Vector2 ArkMapMovement::CurrentPosition() const {
  // Avoids dividing by a duration of zero.
  if (StartTime == EndTime) return EndLocation;
  const double total = (EndTime - StartTime).TotalSeconds();
  // The share of the way covered: 4 s into a way of 10 s gives 0.4, and 15 s gives 1.5, which
  // becomes 1 unless Clamped is set.
  auto part = float((ServerTime::CurrentTime() - StartTime).TotalSeconds() / total);
  if (!Clamped) part = std::clamp(part, 0.0f, 1.0f);
  return Vector2::Lerp(StartLocation, EndLocation, part);
}
