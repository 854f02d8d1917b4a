#include "model/bases/TeleportModeBindable.h"

#include "engine/objects/Members.h"
#include "model/map/MapFacts.h"

MEMBERS(TeleportModeBindable, MapInTeleportMode, CancelTeleportMode)

void TeleportModeBindable::OnEnable() {
  Listen(MapFacts::InTeleportType,
         [this](Teleports type) { MapInTeleportMode = type != Teleports(); });
}

void TeleportModeBindable::CancelTeleportMode() { MapFacts::CancelTeleportMode(true); }
