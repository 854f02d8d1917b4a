/*
 * Shows how many crystals wait in a building and collects them. IsCollecting bars a second request
 * until the first is answered. A handled answer activates the building's alert, if it has one, and
 * closes the dialog; any other leaves it open with fresh numbers.
 */
#include "city/work/CollectCrystalsDialog.h"

#include "city/alerts/BuildingAlert.h"
#include "city/ground/CityMapView.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "net/AckStatus.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(CollectCrystalsDialog, CrystalsToCollect, CanCollect, IsCollecting, CollectCrystals)

void CollectCrystalsDialog::Refresh() {
  const Ref<Entity> residence = Building;
  CrystalsToCollect = residence ? Crystals::Available(*residence) : 0;
  CanCollect = !IsCollecting && Crystals::AreEnough(CrystalsToCollect);
}

void CollectCrystalsDialog::CollectCrystals() {
  if (!CanCollect) return;
  IsCollecting = true;
  CanCollect = false;
  Crystals::Collect(*Building.Value(), CrystalsToCollect,
                    {this, &CollectCrystalsDialog::OnCollected});
}

void CollectCrystalsDialog::OnCollected(int status) {
  // Has to be cleared before Refresh, which would otherwise leave CanCollect false.
  IsCollecting = false;
  Refresh();
  if (!IsHandled(status)) return;
  const Handle<CityTile> slot =
      CityMapView::Instance ? CityMapView::Instance->FindTile(Building.Value()->Location) : nullptr;
  if (slot && slot->Signs.Alert()) slot->Signs.Alert()->Activate();
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_collect_crystals);
}
