/*
 * Offers a residence's crystals for collection by a tap, once there are enough and no order for
 * them is open.
 */
#include "city/alerts/CrystalAlert.h"

#include "city/activities/Crystals.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/entities/Entity.h"
#include "net/PlayerOrder.h"

MEMBERS(CrystalAlert, CrystalsToCollect, CrystalResourceAmount)

bool CrystalAlert::IsReady() {
  CrystalsToCollect = Crystals::Available(*Building.Value());
  CrystalResourceAmount = ResourceAmount(Resources::CrystalTickets, CrystalsToCollect);
  return Crystals::AreEnough(CrystalsToCollect) && !Crystals::AreOnTheirWay(*Building.Value());
}

void CrystalAlert::OnActivated() {
  // OnAnswered ends the activation, at once after a failure or after a short display on success.
  Crystals::Collect(*Building.Value(), CrystalsToCollect, {this, &CrystalAlert::OnAnswered});
}

void CrystalAlert::OnEnable() {
  BuildingAlert::OnEnable();
  Listen(PlayerOrder::Changed, &CrystalAlert::Refresh);
  // Crystals grow without any event. Looking twice per step, every 30 seconds for a step of 60,
  // keeps the amount shown close to the true one.
  RefreshEvery(Crystals::SecondsPerStep() / 2);
}
