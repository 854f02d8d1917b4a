/*
 * Asks OversightDialog whether the alert's building is ready, sends the request through
 * EntityState on activation and hands the status to OnAnswered.
 */
#include "city/activities/OversightDialog.h"
#include "city/alerts/BuildingAlert.h"
#include "engine/objects/Members.h"
#include "model/entities/EntityState.h"

namespace {

/// A building could be overseen, and yield more for a while.
class OversightAlert : public BuildingAlert {
 protected:
  bool IsReady() override;
  void OnActivated() override;
  void OnEnable() override;
};

}  // namespace

MEMBERS(OversightAlert)

bool OversightAlert::IsReady() { return OversightDialog::IsReady(*Building.Value()); }

void OversightAlert::OnActivated() {
  EntityState::Instance->RequestEntityOversight(
      Building, {this, [this](const Ref<Entity>&, int status) { OnAnswered(status); }});
}

void OversightAlert::OnEnable() {
  BuildingAlert::OnEnable();
  // This class listens to no event itself, so the timer is what notices changed readiness.
  RefreshEvery(10);
}
