#include "city/alerts/OversightAlert.h"

#include "city/activities/OversightDialog.h"
#include "engine/objects/Members.h"
#include "model/entities/EntityState.h"

MEMBERS(OversightAlert)

bool OversightAlert::IsReady() { return OversightDialog::IsReady(*Building.Value()); }

void OversightAlert::OnActivated() {
  EntityState::Instance->RequestEntityOversight(
      Building, {this, [this](const Ref<Entity>&, int status) { OnAnswered(status); }});
}

void OversightAlert::OnEnable() {
  BuildingAlert::OnEnable();
  RefreshEvery(10);
}
