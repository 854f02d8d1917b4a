#include "city/alerts/OversightAlert.h"

#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "model/entities/EntityState.h"
#include "net/ServerTime.h"

MEMBERS(OversightAlert)

bool OversightAlert::IsReady() {
  const Entity& building = *Building.Value();
  const bool isOver =
      !building.Oversight || building.Oversight->CooldownEndTime < ServerTime::CurrentTime();
  return isOver && building.Definition() && building.Definition()->canOversight;
}

void OversightAlert::OnActivated() {
  EntityState::Instance->RequestEntityOversight(
      Building, {this, [this](const Ref<Entity>&, int status) { OnAnswered(status); }});
}

void OversightAlert::OnEnable() {
  BuildingAlert::OnEnable();
  RefreshEvery(10);
}
