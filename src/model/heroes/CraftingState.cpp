/*
 * Keeps the server's last word on the crafting job and compares its end with the server's clock.
 */
#include "model/heroes/CraftingState.h"

#include "core/TimeUtils.h"
#include "net/ServerTime.h"
#include "protocol/Crafting.h"

CraftingState::CraftingState() : EndDate(ServerTime::CurrentTime()) {}

void CraftingState::Update(const Server::CraftingState& record) {
  // The dates and the duration below are overwritten even when the job is kept.
  if (record.currentJob) CurrentJob = ResourceAmount(*record.currentJob);
  StartDate = TimeUtils::FromUnixTime(record.startDate);
  EndDate = TimeUtils::FromUnixTime(record.endDate);
  Duration = TimeSpan::FromSeconds(double(record.duration));
}

bool CraftingState::IsRunning() const { return CurrentJob && EndDate > ServerTime::CurrentTime(); }
