/*
 * Supplies a boost dialog with what is particular to a ballista: whether it can be activated, its
 * times, how long it works and the request that starts it. All of it is read from the entity's
 * interception timers and the global settings.
 */
#include "city/activities/BallistaDialog.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "model/entities/EntityState.h"
#include "net/GameServer4X.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(BallistaDialog)

bool BallistaDialog::IsReady(const Entity& ballista) {
  // A start time of 0 means that no interception is entered; a ballista of level 0 is not ready
  // either.
  return ballista.Level > 0 && ballista.InterceptionTimers.startTime == 0;
}

BoostDialog::Times BallistaDialog::TimesOf(const Entity& ballista) const {
  const Server::InterceptionTimers& timers = ballista.InterceptionTimers;
  return {TimeUtils::FromUnixTime(timers.startTime), TimeUtils::FromUnixTime(timers.endTime),
          TimeUtils::FromUnixTime(timers.cooldownStartTime),
          TimeUtils::FromUnixTime(timers.cooldownEndTime)};
}

int BallistaDialog::SecondsActive() const {
  return GameDefinitions::GlobalSettingAsInt(GlobalSettings::BallistaInterceptionDurationSeconds);
}

void BallistaDialog::Request(const Ref<Entity>& ballista,
                             const Callback<void(int status)>& answered) {
  GameServer4X::Send(Server::RequestActivateBallistaInterception{.entityId = ballista->ID},
                     {kNoOwner, [ballista, answered](int, int status) {
                        answered(status);
                        // The captured entity may be older than the answer, so the newest one is
                        // looked up, and whether it is at work goes into the result along with the
                        // status.
                        const bool isAtWork = !IsReady(*EntityState::Instance->Newest(ballista));
                        RefusalMessage::ShowIfRefused(WithResult(status, isAtWork));
                      }});
}
