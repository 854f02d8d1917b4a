#include "city/alerts/CrystalAlert.h"

#include "city/activities/Crystals.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/entities/Entity.h"

MEMBERS(CrystalAlert, CrystalsToCollect, CrystalResourceAmount)

bool CrystalAlert::IsReady() {
  CrystalsToCollect = Crystals::Available(*Building.Value());
  CrystalResourceAmount = ResourceAmount(Resources::CrystalTickets, CrystalsToCollect);
  return Crystals::AreEnough(CrystalsToCollect);
}

void CrystalAlert::OnActivated() {
  Crystals::Collect(*Building.Value(), CrystalsToCollect, {this, &CrystalAlert::OnAnswered});
}

void CrystalAlert::OnEnable() {
  BuildingAlert::OnEnable();
  RefreshEvery(Crystals::SecondsPerStep() / 2);
}
