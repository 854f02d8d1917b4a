/*
 * Reaches the alliance through the local player's membership record.
 */
#include "views/alliance/MyAlliance.h"

#include "model/alliance/AllianceState.h"

Ref<AllianceData> MyAlliance() {
  const Ref<AllianceMember> me = AllianceState::me;
  return me ? me->Alliance() : nullptr;
}
