/*
 * Prompts the player to ready the ballista while attacks are incoming, unless the marker is
 * cooling down.
 */
#include "city/alerts/BallistaNotification.h"

#include "city/activities/BallistaDialog.h"
#include "engine/objects/Members.h"
#include "model/bases/SquadMovementState.h"

MEMBERS(BallistaNotification, IsReadyToActivate)

void BallistaNotification::Refresh() {
  const Ref<Entity> ballista = Building;
  IsReadyToActivate = ballista && BallistaDialog::IsReady(*ballista) && !CooldownActive() &&
                      !SquadMovementState::Instance->IncomingAttacks.empty();
}

void BallistaNotification::OnEnable() {
  CityMarker::OnEnable();
  // Attacks come and go without any change to the ballista itself.
  Listen(SquadMovementState::OnIncomingAttacksUpdated, &BallistaNotification::Refresh);
}
