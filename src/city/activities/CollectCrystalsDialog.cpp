/*
 * Shows what a residence has gathered and sends the order to collect it. Refresh works out the
 * amount and whether an order is open; CollectCrystals sends that same amount, and OnCollected
 * quiets the alert above the residence and closes the dialog.
 */
#include "city/activities/CollectCrystalsDialog.h"

#include "city/alerts/BuildingAlert.h"
#include "city/ground/CityMapView.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "net/PlayerOrder.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(CollectCrystalsDialog, CrystalsToCollect, CanCollect, IsCollecting, CollectCrystals)

void CollectCrystalsDialog::Refresh() {
  const Ref<Entity> residence = Building;
  CrystalsToCollect = residence ? Crystals::Available(*residence) : 0;
  IsCollecting = residence && Crystals::AreOnTheirWay(*residence);
  CanCollect = !IsCollecting && Crystals::AreEnough(CrystalsToCollect);
}

void CollectCrystalsDialog::OnEnable() {
  BuildingPage::OnEnable();
  // An order that opens or is answered changes IsCollecting without any update of the residence.
  ListenWhileOpen(PlayerOrder::Changed, &CollectCrystalsDialog::Refresh);
}

void CollectCrystalsDialog::CollectCrystals() {
  if (!CanCollect) return;
  const Ref<Entity> residence = Building;
  // The lambda holds its own Ref, so the residence asked for outlives a change of Building.
  Crystals::Collect(*residence, CrystalsToCollect,
                    {this, [=, this](int status) { OnCollected(*residence, status); }});
}

/// The player may look at another residence by now.
void CollectCrystalsDialog::OnCollected(const Entity& residence, int status) {
  if (!IsHandled(status)) return;
  const Handle<CityTile> slot = CityMapView::TileAt(residence.Location);
  // It would collect them again as long as the server has not told of the residence.
  if (slot && slot->Signs.Alert()) slot->Signs.Alert()->ActivateCooldown();
  // If the dialog shows another residence by now, it stays open for that one.
  if (Building.Value()->ID != residence.ID) return;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_collect_crystals);
}
