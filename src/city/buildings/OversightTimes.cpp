/*
 * Compares a building's two oversight end times with the server's clock to tell whether it is
 * active, cooling down or neither.
 */
#include "city/buildings/OversightTimes.h"

#include "core/TimeUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "model/entities/Entity.h"
#include "net/ServerTime.h"

void OversightTimes::ShowOversight(const Entity* building) {
  const auto setting = [](GlobalSettings id) { return GameDefinitions::GlobalSettingAsInt(id); };
  CanOversight = building && building->Definition()->canOversight;
  IsOversightUnLocked =
      CanOversight &&
      building->Level >= setting(GlobalSettings::ProductionFacilityOversightUnlockLevel);

  const DateTime now = ServerTime::CurrentTime();
  // Both ends lie in the past, so an unknown oversight is neither active nor cooling down.
  const EntityOversight never{TimeUtils::Epoch, TimeUtils::Epoch};
  const bool isKnown = building && building->Oversight;
  const EntityOversight& times = isKnown ? *building->Oversight : never;
  IsOversightActive = now < times.EndTime;
  // With ends at 100 and 160, second 99 is active, 100 to 159 are cooldown, and 160 is neither.
  IsOversightCooldown = now >= times.EndTime && now < times.CooldownEndTime;
  OversightEndTime = times.EndTime;
  OversightCooldownEndTime = times.CooldownEndTime;
  const int duration = setting(GlobalSettings::ProductionFacilityOversightDuration);
  // Derived, not stored: an end at 1000 and a duration of 600 give 400.
  OversightStartTime = isKnown ? times.EndTime - TimeSpan::FromSeconds(duration) : TimeUtils::Epoch;
}
