/*
 * Supplies BoostDialog with the times, length, condition and request for overseeing a building.
 * The entity carries just two moments, the end of the oversight and the end of its cooldown, and
 * the remaining times are derived from them.
 */
#include "city/activities/OversightDialog.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "model/entities/EntityState.h"
#include "net/ServerTime.h"

using enum GlobalSettings;

MEMBERS(OversightDialog)

BoostDialog::Times OversightDialog::TimesOf(const Entity& building) const {
  // A building that was never overseen gets default times, which show neither phase.
  if (!building.Oversight) return {};
  const DateTime end = building.Oversight->EndTime;
  // The start is the end less the present duration: 600 seconds and an end at 12:10 give 12:00.
  // Recovery begins the moment the oversight ends.
  return {end - TimeSpan::FromSeconds(SecondsActive()), end, end,
          building.Oversight->CooldownEndTime};
}

int OversightDialog::SecondsActive() const {
  return GameDefinitions::GlobalSettingAsInt(ProductionFacilityOversightDuration);
}

bool OversightDialog::IsReady(const Entity& building) {
  const int levelNeeded =
      GameDefinitions::GlobalSettingAsInt(ProductionFacilityOversightUnlockLevel);
  const bool isOver =
      !building.Oversight || building.Oversight->CooldownEndTime < ServerTime::CurrentTime();
  return building.Definition()->canOversight && building.Level >= levelNeeded && isOver;
}

void OversightDialog::Request(const Ref<Entity>& building,
                              const Callback<void(int status)>& answered) {
  // The callback also brings an entity, which is dropped here: BoostDialog wants just the status.
  EntityState::Instance->RequestEntityOversight(
      building, {kNoOwner, [answered](const Ref<Entity>&, int status) { answered(status); }});
}
